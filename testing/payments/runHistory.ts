/*
 * Plays a history of payments against the app and the local service, then checks that each order
 * visited ends up paid once or openly asks for a new one. `runHistory` begins the steps without
 * waiting for their results, then heals the phone, lets the bank report and checks what is shown.
 * After that it starts the app anew for each member and has `leadOn` press its way through each
 * visited order. `perform` and `leadOn` share the helpers that press, and these keep
 * `stage.agreed` in step with the sum on the button.
 */
import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { otherApps } from '@/platform/links.memory';
import { bankOf, decideAtBank } from '@service/world/supply/bank';
import { letRunOut } from '@service/world/supply/cart';
import { paymentsOf } from '@service/world/supply/payments';
import { takeOverTime } from '../sync/time';
import { createStage, type Stage } from './stage';
import { type Action, type History, MEMBERS, ORDERS, type Who } from './steps';

/** Longer than any request may take. */
const ALL_SETTLED_MS = 3 * MINUTE_MS;
const MOST_PRESSES = 30;

function ensure(holds: unknown, promise: string, evidence: unknown): asserts holds {
  if (!holds) throw new Error(`${promise}: ${JSON.stringify(evidence, null, 1)}`);
}

/** The alert in front takes every press. */
function answerAlert(stage: Stage, isAgreed: boolean): boolean {
  const { alerts } = stage.app();
  const alert = alerts.current();
  // The last button agrees and the first declines; an alert with a single button gives the same
  // one for both.
  const button = alert?.buttons.at(isAgreed ? -1 : 0);
  if (!alert || !button) return false;
  const [, sumRub] = /^Оплатить ([\d.]+) ₽$/.exec(button.text) ?? [];
  // "Оплатить 19.99 ₽" gives 1999; the rounding is needed because 19.99 * 100 falls just short of
  // it in floating point. Another text gives null. It is set before the answer, which may set a
  // payment going.
  stage.agreed.minor = sumRub ? Math.round(Number(sumRub) * 100) : null;
  alerts.answer(alert, button);
  return true;
}

/** Tells whether there was anything to press. */
function pressMain(stage: Stage): boolean {
  if (answerAlert(stage, true)) return true;
  // No alert has named a sum, so one agreed to earlier must not count for this press.
  stage.agreed.minor = null;
  return stage.screen()?.main() ?? false;
}

function atBank({ service, paymentAt }: Stage, choice: 'paid' | 'cancelled', link: string | undefined) {
  const payment = paymentAt(link);
  if (payment) decideAtBank(service.world, payment, choice);
}

function perform(stage: Stage, who: () => Who, action: Action): unknown {
  const { phone, service } = stage;
  // Whatever lies under an alert is out of reach.
  const screen = stage.app().alerts.current() ? null : stage.screen();
  switch (action.do) {
    case 'open':
      return stage.open(action.order);
    case 'main':
      return pressMain(stage);
    case 'decline':
      return answerAlert(stage, false);
    case 'apply':
    case 'remove':
    case 'check':
    case 'cancel':
    case 'requote':
      return screen?.[action.do]();
    case 'quantity':
      return screen?.quantity(action.by);
    case 'recipient':
      return screen?.recipient(action.isWhole);
    case 'code':
      return screen?.code(action.text, action.isApplied);
    case 'bank':
      // Without a time the bank keeps its outcome to itself until `letBankTell` is called.
      bankOf(service.world).reportsAfterMs = (action.reportsAfterS ?? Infinity) * SECOND_MS;
      // Counts back from the page opened last: 0 is that page, 1 the one before it. Further back
      // than the list goes gives undefined.
      return atBank(stage, action.choice, otherApps.opened.at(-1 - action.link));
    case 'fee':
      return Promise.all(
        ['ozon', 'fivepost'].map((carrier_code) =>
          service.control('POST /__control/supply/delivery-fee', { carrier_code, fee_rub: action.rub }),
        ),
      );
    case 'runOut':
      return letRunOut(service.member(who()), action.what);
    case 'away':
    case 'back':
      return stage.app().setAppActive(action.do === 'back');
    case 'signIn':
      return stage.signIn(action.who);
    case 'kill':
      // 0 kills at once; 3 sets `writesUntilKill` to 2.
      if (action.afterWrites === 0) phone.isDead = true;
      else phone.writesUntilKill = action.afterWrites - 1;
      return;
    case 'failStorage':
      // A copy, so that whatever the phone does with its fault leaves the history's step
      // unchanged.
      return void (phone.storageFault = { ...action });
    case 'answer':
      return void (phone.mishaps = Array(action.times).fill(action.with));
  }
}

/** However often and late the bank's page was used. */
const timesPaid = ({ service }: Stage, enrollmentId: string) =>
  MEMBERS.flatMap((who) => paymentsOf(service.member(who))).filter(
    ({ enrollment, bank }) => enrollment.id === enrollmentId && bank.outcome?.status === 'paid',
  ).length;

async function checkShownAsPaid(stage: Stage) {
  const screen = stage.screen();
  // Declines one alert after another until none is in front, since an alert would take the presses
  // below.
  while (answerAlert(stage, false));
  if (screen?.isInTheDark()) {
    // Half a phone number, or a code that was typed and not applied, holds the payment up.
    screen.recipient(true);
    if (screen.remove()) await stage.live(SECOND_MS);
    if (pressMain(stage) || screen.requote()) await stage.live(10 * SECOND_MS);
  }
  // Holds if there is no screen, if it shows as paid, or if nothing was paid. An unpaid order that
  // shows as paid isn't caught here, but by the count at the end of `runHistory`.
  const isRight = !screen || screen.isPaid() || timesPaid(stage, screen.enrollmentId) === 0;
  ensure(isRight, 'What is paid does not show as paid', screen?.describe());
}

function letBankTell({ service }: Stage) {
  const bank = bankOf(service.world);
  bank.reportsAfterMs = 0;
  // Outcomes already decided become known as of time zero, whatever delay they were given;
  // payments without a decision stay as they are.
  for (const { outcome } of bank.payments) if (outcome) outcome.knownFromMs = 0;
}

/** Presses what is enabled, as the messages ask, until the order is paid. */
async function leadOn(stage: Stage, who: Who): Promise<string> {
  // Pages opened before this point don't count, so `leadOn` pays on one that its own presses have
  // brought up.
  let links = otherApps.opened.length;
  let refusals = 0;
  for (let press = 0; press < MOST_PRESSES; press++) {
    const screen = stage.screen();
    ensure(screen, 'There is no screen', who);
    if (screen.isPaid()) return 'paid';
    if (otherApps.opened.length > links) {
      // Taken up before paying, so that the same page isn't paid again in the next round.
      links = otherApps.opened.length;
      stage.app().setAppActive(false);
      atBank(stage, 'paid', otherApps.opened.at(-1));
      await stage.live(SECOND_MS);
      stage.app().setAppActive(true);
      await stage.live(10 * SECOND_MS);
      continue;
    }
    if (!answerAlert(stage, true)) {
      screen.recipient(true);
      // A code that isn't taken is refused only once there is an order.
      if (press > 3) screen.forgetCode();
      const isRefused = screen.error() !== '';
      if (isRefused) refusals += 1;
      // The first refusal is met with another press on the main button. From the second on,
      // cancelling or else removing the code is tried, and the count starts over once one of them
      // could be pressed.
      const isWayOut = refusals > 1 && (screen.cancel() || screen.remove());
      if (isWayOut) refusals = 0;
      // Tried in this order, and the first that could be pressed ends the round.
      if (!isWayOut && !pressMain(stage) && !screen.requote() && !screen.remove()) {
        // The member is told to begin anew, and the button beside it leads there.
        if (/нов(ую|ом) /.test(screen.error())) return 'needs a new order';
        // Nothing to press is allowed in the earlier rounds, as the screen may still be loading;
        // five seconds later it is looked at again. It fails in the last round.
        ensure(press < MOST_PRESSES - 1, 'Nothing can be pressed', screen.describe());
      }
    }
    await stage.live(5 * SECOND_MS);
  }
  throw new Error(`No button leads on: ${JSON.stringify(stage.screen()?.describe(), null, 1)}`);
}

/** Fails when a promise is broken. Gives what became of each order. */
export async function runHistory({ who: first, order, seed, steps }: History): Promise<string[]> {
  // Comes before the stage is made, so that whatever the stage times runs on the clock that `live`
  // moves.
  takeOverTime();
  const stage = createStage(seed);
  let who = first;
  await stage.start();
  void stage.signIn(who);
  await stage.live(100);
  stage.open(order);
  await stage.live(SECOND_MS);

  for (const { pauseMs, ...action } of steps) {
    // Changed before the step is performed, so that a later `runOut` strikes the member who signed
    // in last.
    if (action.do === 'signIn') who = action.who;
    // Not awaited: the next step may fall into the middle of this one.
    void perform(stage, () => who, action);
    await stage.live(pauseMs);
  }

  // The faults end and the bank reports before anything is judged, so what still shows wrongly
  // after the wait can't be put down to them.
  stage.phone.heal();
  letBankTell(stage);
  stage.app().setAppActive(true);
  await stage.live(ALL_SETTLED_MS);
  await checkShownAsPaid(stage);

  // Copied before the loop, so that orders opened there for checking don't count as visited.
  const visited = new Set(stage.visited);
  const fates: string[] = [];
  for (const member of MEMBERS) {
    // A new life for each member, so the check rests on what outlasts a restart.
    await stage.start();
    void stage.signIn(member);
    await stage.live(SECOND_MS);
    for (const name of ORDERS) {
      const id = stage.enrollments[member][name];
      if (!visited.has(id)) continue;
      // Asked before `leadOn`, which may pay itself; this tells orders paid during the steps from
      // those paid afterwards.
      const wasPaid = timesPaid(stage, id) > 0;
      stage.open(name);
      await stage.live(10 * SECOND_MS);
      await checkShownAsPaid(stage);
      const fate = await leadOn(stage, member);
      const times = timesPaid(stage, id);
      // Paid means exactly one payment. An order that asks for a new one must have none, or the
      // member would pay twice.
      ensure(times === (fate === 'paid' ? 1 : 0), 'An order was not paid once', { id, fate, times });
      fates.push(`${name} ${wasPaid ? 'paid on the way' : fate}`);
    }
  }
  ensure(stage.problems.length === 0, 'A sum is not the one shown', stage.problems);
  return fates;
}
