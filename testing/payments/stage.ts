/*
 * Runs the checkout of two members against a service held in memory, through restarts of the app
 * and changes of member. What outlives a restart is set up once by createStage; each start loads
 * the modules anew and opens a screen for whoever has a session. The returned functions share the
 * current app, screen, order and hand-over flag, so start has to come before anything that touches
 * the app. Whenever the bank's page is about to open, the charged sum is compared with the shown
 * and the agreed one, and differences are collected in problems.
 */
import { otherApps } from '@/platform/links.memory';
import { resetPhone } from '@/platform/memoryPhone';
import { bankOf } from '@service/world/supply/bank';
import { HOME_POINTS } from '@service/world/supply/directory';
import { deliverTo, draftEnrollment, enrollmentsOf } from '@service/world/supply/enrollments';
import { CARRIERS } from '@service/world/supply/tiers';
import { restartApp } from '../restartApp';
import { startService } from '../startService';
import { createPhone } from '../sync/histories/phone';
import { pass } from '../sync/time';
import { openScreen, type Screen } from './screen';
import { type OrderName, ORDERS, type Who } from './steps';

export type App = Awaited<ReturnType<typeof loadApp>>;
export type Stage = ReturnType<typeof createStage>;

/**
 * The carriers must differ: enrollmentOf() tells a member's two orders apart by the carrier of the
 * delivery point, and with equal ones both names could lead to the same draft.
 */
const CARRIER_OF = { direct: 'ozon', cart: 'fivepost' } as const;

/** The modules of one life of the app. */
async function loadApp() {
  // Comes before the imports, which are dynamic so that they are carried out again in each life.
  // Static ones would bind a single set of modules for good.
  restartApp();
  const loaded = await Promise.all([
    import('@/checkout/payment/createConfirmation'),
    import('@/checkout/cart/createCartCheckout'),
    import('@/checkout/cart/cartSteps'),
    import('@/checkout/cart/useNativeCartCapability'),
    import('@/lib/session/authSession'),
    import('@/lib/session/memberData'),
    import('@/platform/appState.memory'),
    import('@/platform/alerts'),
  ]);
  // Merges the exports into one object, where the later module wins on a shared name. The cast
  // lists the modules by position, so a ninth import would need its own (typeof loaded)[8].
  return Object.assign({}, ...loaded) as (typeof loaded)[0] &
    (typeof loaded)[1] &
    (typeof loaded)[2] &
    (typeof loaded)[3] &
    (typeof loaded)[4] &
    (typeof loaded)[5] &
    (typeof loaded)[6] &
    (typeof loaded)[7];
}

/** One phone with two members, each with two orders to pay for, through all the lives of the app. */
export function createStage(seed: number) {
  resetPhone();
  const service = startService();
  const phone = createPhone(seed);
  const problems: string[] = [];
  /** The sum named by the question that the member has just said yes to. */
  const agreed = { minor: null as number | null };
  /** The orders whose screen has been opened. */
  const visited = new Set<string>();

  // Reuses a draft that already has the carrier's point, and otherwise drafts an enrollment and
  // gives it such a point. Drafts without a delivery never match.
  function enrollmentOf(who: Who, name: OrderName) {
    const member = service.member(who);
    const carrier = CARRIER_OF[name];
    const seeded = enrollmentsOf(member).find(
      ({ status, delivery }) => status === 'draft' && delivery?.point.carrier_code === carrier,
    );
    if (seeded) return seeded.id;
    const drafted = draftEnrollment(member, {
      ...{ program_id: 'protein_module', item_id: 'whey_flavored_protein', tier_id: 'm' },
      ...{ flavor_id: 'whey_vanilla', payment_option_id: 'card' },
      delivery_option_id: CARRIERS[carrier].option,
    });
    const point = HOME_POINTS.find(({ carrier_code }) => carrier_code === carrier);
    if (point) deliverTo(member, drafted, point);
    return drafted.id;
  }
  const enrollments = Object.fromEntries(
    (['solo', 'trainer'] as const).map((who) => [
      who,
      Object.fromEntries(ORDERS.map((name) => [name, enrollmentOf(who, name)])),
    ]),
  ) as Record<Who, Record<OrderName, string>>;

  const idOf = (link: string | undefined) => link?.split('/').at(-1) ?? '';
  const paymentAt = (link: string | undefined) =>
    bankOf(service.world).payments.find(({ id }) => id === idOf(link));

  let app: App;
  let screen: Screen | null = null;
  let order: OrderName = 'direct';
  let isHandingOver = false;

  // The moment in which the bank's page opens: the sum on it must be the one that the member has in view.
  otherApps.canOpen = (link) => {
    const charged = paymentAt(link)?.amountMinor;
    const shown = screen?.totalMinor();
    if (charged !== shown) problems.push(`${charged} is charged where ${shown} is shown`);
    // While agreed.minor is null, the charge is compared with itself, so nothing is reported
    // before the member has agreed to a sum.
    if (charged !== (agreed.minor ?? charged)) problems.push(`${charged} is charged, not ${agreed.minor}`);
    return true;
  };

  function open(name: OrderName) {
    screen?.close();
    screen = null;
    // Remembered even when no screen can be opened now, because start() and signIn() open this
    // order later.
    order = name;
    // The id without its prefix is the key into enrollments: 'usr_solo' gives 'solo'. With nobody
    // signed in there is no screen.
    const who = app.knownUserId().replace('usr_', '') as Who | '';
    if (!who || isHandingOver) return;
    screen = openScreen(app, enrollments[who][name]);
    visited.add(screen.enrollmentId);
  }

  async function start() {
    app = await loadApp();
    phone.revive();
    isHandingOver = false;
    screen = null;
    app.setAppActive(true);
    const mine = app;
    // The session is read without waiting for it. If the app has been restarted by the time it
    // arrives, mine is no longer app, and the late answer must not open a screen in the new life.
    // A failed read opens none.
    void mine.getAuthSession().then(
      () => mine === app && open(order),
      () => {},
    );
  }

  return {
    service,
    phone,
    enrollments,
    problems,
    agreed,
    visited,
    paymentAt,
    start,
    open,
    // A function, as is app below, because both variables are reassigned; a plain property would
    // keep the value from when the stage was created.
    screen: () => screen,
    app: () => app,

    async signIn(who: Who) {
      if (isHandingOver) return;
      isHandingOver = true;
      screen?.close();
      screen = null;
      app.alerts.clear();
      const { account, auth } = service.signIn(who);
      await app.clearMemberData('session_end', 'sign_out', 'account_change');
      await app.setAuthSession({
        ...{ logged_in: true, email_verified: true, user_id: account.user_id },
        access_token: auth.access_token,
      });
      // Must be cleared before open(), which gives up while a hand-over is under way.
      isHandingOver = false;
      open(order);
    },

    /** Lets time pass, and starts the app again whenever it has been killed. */
    async live(durationMs: number) {
      // The end is fixed at the outset, so time spent on restarts counts too. The body runs once
      // even for a duration of 0, which lets a killed phone be noticed then as well.
      const endMs = Date.now() + durationMs;
      do {
        await pass(Math.max(0, endMs - Date.now()), () => phone.isDead);
        if (phone.isDead) await start();
      } while (Date.now() < endMs);
    },
  };
}
