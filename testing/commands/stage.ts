/*
 * Runs the chosen slots on a phone in memory, against a service in memory, and notes what a test
 * needs to judge them. `createStage` wraps the network and both stores once; these records outlast
 * each life of the app, while `app`, `slots` and `screens` are replaced by `start`. `start` has to
 * come before `signIn` and `openScreens`, which use the loaded app. From then on `live` moves time
 * and calls `start` again after a kill.
 */
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { resetPhone } from '@/platform/memoryPhone';
import { vault } from '@/platform/secureStore.memory';
import { restartApp } from '../restartApp';
import { createPhone } from '../sync/histories/phone';
import { pass } from '../sync/time';
import { type Change, factsOf, type Slot, type SlotName } from './slots';

export type Who = 'anna' | 'boris';
export type Stage = ReturnType<typeof createStage>;

const tokenOf = (owner: string) => `Bearer token of ${owner}`;

/** The modules of one life of the app. */
async function loadApp() {
  // Comes before the imports, so that they give the modules of the new life and not those of the
  // last.
  restartApp();
  const [queued, session, { clearMemberData }] = await Promise.all([
    import('@/coaching/commands/queuedCommand'),
    import('@/lib/session/authSession'),
    import('@/lib/session/memberData'),
  ]);

  async function loadSlot(name: SlotName) {
    const { scope = [], load } = factsOf(name);
    const slot = (await load()) as Slot;
    // Each call makes a new queued command, while the slot beneath is shared by all that are
    // opened from it.
    return { openFor: (owner: string) => queued.createQueuedCommand(slot, owner, ...scope) };
  }

  return { ...session, clearMemberData, loadSlot };
}

type App = Awaited<ReturnType<typeof loadApp>>;
type LoadedSlot = Awaited<ReturnType<App['loadSlot']>>;
type Queued = ReturnType<LoadedSlot['openFor']>;

interface Screen {
  owner: Who;
  queued: Queued;
  close: () => void;
  isOpen: boolean;
}

/** What each slot takes for a success. */
const confirmationOf = ({ url }: Request, owner: string) => ({
  revision: url.includes('/nutrition/') ? '1' : 1,
  replayed: false,
  sequence: 1,
  return_id: 'return',
  user_id: owner,
  scopes: [],
  document_version: 'coaching_data_access_v1',
  document_text: '',
  link: null,
});

/** Takes every command once, and remembers what came with it. */
function createCommandService() {
  const service = {
    applied: new Map<string, string>(),
    /** The next success says nothing. */
    isHollow: false,
    broken: [] as string[],
    async handle(request: Request) {
      const text = await request.text();
      if (!text) return Response.json({});
      const { request_id, owner } = JSON.parse(text) as Change;
      // An id seen for the first time is compared with itself and passes. A repeat has to carry
      // the same text to the letter, or it is noted as broken.
      if ((service.applied.get(request_id) ?? text) !== text)
        service.broken.push(`changed on the way: ${text}`);
      service.applied.set(request_id, text);
      const reply = service.isHollow ? {} : confirmationOf(request, owner);
      // Holds for one command. Requests without a body have returned above and don't use it up.
      service.isHollow = false;
      return Response.json(reply);
    },
  };
  return service;
}

/** One phone with two members, through all the lives of the app that a history brings. */
export function createStage(slotNames: SlotName[], seed: number) {
  resetPhone();
  const service = createCommandService();
  network.server = service.handle;
  const phone = createPhone(seed);
  /** By request id: what the app was told, and what has ever been on the disk. */
  const refusals = new Map<string, number[]>();
  const stored = new Set<string>();

  phone.onRequest = ({ headers }, body) => {
    if (!body) return;
    const { owner } = JSON.parse(body) as Change;
    // The owner written in the command must be the one whose token goes with it; a command sent
    // after a change of member under the new token is caught here.
    if (headers.get('Authorization') !== tokenOf(owner)) service.broken.push(`another's token: ${body}`);
  };
  // Read again after `createPhone`, so that whichever server is in place by then gets wrapped.
  const serve = network.server;
  network.server = async (request) => {
    // A body can be read once, so a clone is read here and the request goes on to `serve`
    // untouched.
    const body = await request.clone().text();
    const response = await serve(request);
    const { request_id } = JSON.parse(body || '{}') as Partial<Change>;
    // Successes leave no entry, and neither does a request on which `serve` throws: the app was
    // told no status then.
    if (request_id && !response.ok)
      refusals.set(request_id, [...(refusals.get(request_id) ?? []), response.status]);
    return response;
  };
  for (const { entries } of [disk, vault]) {
    const set = entries.set.bind(entries);
    entries.set = (key, text) => {
      // Ids are added before the write and are not taken out when an entry is replaced, so
      // `stored` tells what was ever written, not what is there now.
      for (const [id] of text.matchAll(/\d{8}-0000-4000-8000-0{12}/g)) stored.add(id);
      return set(key, text);
    };
  }

  let app: App;
  let screens = new Map<string, Screen>();
  let isHandingOver = false;

  function openScreen(name: SlotName, copy: number, owner: Who, slot: LoadedSlot) {
    const queued = slot.openFor(owner);
    const leave = queued.open();
    const screen = { owner, queued, isOpen: true, close: () => ((screen.isOpen = false), leave()) };
    screens.set(`${name} ${copy}`, screen);
  }

  /** Two screens share each slot, as Today and the plan do. */
  async function openScreens() {
    // Closes before the first await, so the old screens are gone while the session is read, and
    // stay gone if nobody is signed in.
    closeScreens();
    const session = await app.getAuthSession();
    const owner = app.signedInUserId(session) as Who | '';
    if (!owner) return;
    for (const name of slotNames) for (const copy of [0, 1]) openScreen(name, copy, owner, slots.get(name)!);
  }

  function closeScreens() {
    for (const screen of screens.values()) screen.close();
    screens = new Map();
  }

  let slots = new Map<SlotName, LoadedSlot>();

  async function start() {
    app = await loadApp();
    phone.revive();
    // A kill can cut a sign-in off halfway. Were the flag left standing, each later `signIn` would
    // return at once.
    isHandingOver = false;
    // The old screens are dropped without `close`, since an app that is killed has no chance to
    // leave them in order.
    screens = new Map();
    slots = new Map();
    for (const name of slotNames) slots.set(name, await app.loadSlot(name));
    // Not awaited: `start` ends before the session is read, and the screens appear in the time
    // that follows.
    void openScreens();
  }

  return {
    service,
    phone,
    refusals,
    stored,
    start,
    openScreens,
    screen: (name: SlotName, copy: number) => screens.get(`${name} ${copy}`),

    async signIn(who: Who) {
      // A second sign-in during the first is ignored, not queued.
      if (isHandingOver) return;
      isHandingOver = true;
      closeScreens();
      // As a sign-in does: nobody holds the phone while the last member's data go.
      await app.removeAuthSessionStorage().catch(() => {});
      await app.clearMemberData('session_end', 'sign_out', 'account_change');
      await app.setAuthSession({
        logged_in: true,
        email_verified: true,
        user_id: who,
        access_token: tokenOf(who).slice('Bearer '.length),
      });
      isHandingOver = false;
      await openScreens();
    },

    /** Lets time pass, and starts the app again whenever it has been killed. */
    async live(durationMs: number) {
      // The end is fixed at the outset, so the time that restarts take counts towards the
      // duration. With 0 the loop still runs once, and a phone that is already dead is started
      // again.
      const endMs = Date.now() + durationMs;
      do {
        await pass(Math.max(0, endMs - Date.now()), () => phone.isDead);
        if (phone.isDead) await start();
      } while (Date.now() < endMs);
    },
  };
}
