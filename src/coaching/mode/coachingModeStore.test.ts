/*
 * Drives the store with a source, a clock and a server's answer that each test can change between
 * steps or in the middle of a check. The first table tests the decoding of a role alone; the rest
 * go through `refresh` and look at the snapshot, at the error thrown and at the number of
 * readings. Together they fix when a mode may be relied on: how long it lasts, which failures end
 * it at once, and what happens to a check that is overtaken.
 */
import { createCoachingModeStore, hasUsableMode, type ModeSource } from './coachingModeStore';
import { type CoachingRole, decodeCoachingMode } from './coachingRole';

const MINUTE_MS = 60_000;

const role = (changes: object = {}) =>
  ({
    user_id: 'anna',
    revision: 8,
    trainer_status: 'none',
    trainer_id: 'boris',
    effective_trainer_id: 'boris',
    ward_list: [],
    exit_requests: [],
    ...changes,
  }) as unknown as CoachingRole;

const refusal = (status: number) => Object.assign(new Error('refused'), { status });

let signedIn: string;
/**
 * Called anew for every reading, so a test replaces it to change what the next check receives.
 */
let answer: () => CoachingRole | Promise<CoachingRole>;
/**
 * Goes up before the answer is known, so failed readings count as well.
 */
let reads: number;
let now: number;
let store: ReturnType<typeof createCoachingModeStore>;

const source: ModeSource = {
  identity: async () => signedIn,
  read: async () => {
    reads += 1;
    return answer();
  },
};

const isUsable = () => hasUsableMode(store.getSnapshot(), now);
const check = (force = false) => store.refresh('anna', source, force);
/**
 * Forced, because within a minute of a good check an unforced one would return without reading and
 * nothing would fail. A check that succeeds yields a state, which the `Error` expectation then
 * rejects.
 */
async function failCheck() {
  const error = await check(true).catch((thrown: Error) => thrown);
  expect(error).toBeInstanceOf(Error);
  return store.getSnapshot();
}

beforeEach(() => {
  signedIn = 'anna';
  answer = () => role();
  reads = 0;
  now = 0;
  store = createCoachingModeStore(() => now);
});

// In the refused rows the last column is a piece of the message, which tells an unsound record
// from an unsound link. A field set to undefined is still present in the object, so it is refused,
// whereas an absent one decodes to "unknown".
test.each([
  [{}, 'coached', 'effective'],
  [{ effective_trainer_id: null }, 'independent', 'inactive'],
  [{ effective_trainer_id: null, trainer_id: null }, 'independent', 'none'],
  [{ effective_trainer_id: undefined }, 'refused', 'связь'],
  [{ effective_trainer_id: 'vera' }, 'refused', 'связь'],
  [{ effective_trainer_id: ' ' }, 'refused', 'связь'],
  [{ effective_trainer_id: 'anna', trainer_id: 'anna' }, 'refused', 'связь'],
  [{ user_id: 'vera' }, 'refused', 'состояние'],
  [{ revision: -1 }, 'refused', 'состояние'],
  [{ trainer_status: 'new' }, 'refused', 'состояние'],
  [{ ward_list: null }, 'refused', 'состояние'],
])('a role with %j means %s, %s', (changes, mode, relation) => {
  const decode = () => decodeCoachingMode(role(changes), 'anna');
  if (mode === 'refused') expect(decode).toThrow(relation);
  else expect(decode()).toMatchObject({ mode, relation });
});

test('all who ask at a time share one reading, and within a minute only a forced check reads again', async () => {
  await Promise.all([check(), check(true), check()]);
  // One millisecond short of a minute after the check at 0, so nothing is read. The forced check
  // then confirms at 59 999, and a full minute later, at 119 999, an unforced one reads for the
  // third time.
  now = MINUTE_MS - 1;
  await check();
  expect(reads).toBe(1);
  await check(true);
  now += MINUTE_MS;
  await check();
  expect(reads).toBe(3);
  // The clock now stands before the last confirmation. The mode's age can't be told, so it isn't
  // usable, and the next check reads without being forced.
  now = 0;
  expect(isUsable()).toBe(false);
  await check();
  expect([reads, isUsable()]).toEqual([4, true]);
});

test('an outage leaves the mode in force until its five minutes are over, and never longer', async () => {
  await check();
  answer = () => Promise.reject(refusal(503));
  now = 2 * MINUTE_MS;
  expect(await failCheck()).toMatchObject({ checkedAt: 0, unanswered: true });
  expect(store.getSnapshot().error).toBe('Сервис проверки режима временно недоступен (503).');
  now = 5 * MINUTE_MS - 1;
  expect(isUsable()).toBe(true);
  now += 1;
  expect(isUsable()).toBe(false);
  // The mode has already run out, so this failure clears `checkedAt` but leaves the projection to
  // be shown.
  const failed = await failCheck();
  expect(failed).toMatchObject({ checkedAt: null, projection: { mode: 'coached' } });
  // An empty id applies to whoever owns the state. Here it changes nothing, as `checkedAt` is null
  // already.
  store.invalidate('');
  expect(store.getSnapshot()).toEqual(failed);
});

test.each<[string, () => CoachingRole | Promise<CoachingRole>, 'kept' | 'dropped' | 'unanswered', string]>([
  ['a 409', () => Promise.reject(refusal(409)), 'kept', 'Сервер не подтвердил режим (409).'],
  ['a page of a hotel', () => Promise.reject(new SyntaxError()), 'unanswered', 'неверный формат'],
  ['an older revision', () => role({ revision: 7 }), 'kept', 'неполный или устаревший'],
  ['half a role', () => JSON.parse('{"user_id":"anna"}'), 'kept', 'неполный или устаревший'],
  ['a 403', () => Promise.reject(refusal(403)), 'dropped', 'не разрешил доступ'],
  ['a 401', () => Promise.reject(refusal(401)), 'dropped', 'Сессия истекла'],
])('after %s the mode is no longer relied on', async (_name, next, fate, text) => {
  await check();
  // The same revision, 8, comes a second time and is accepted; only a lower one counts as
  // outdated.
  await check(true);
  answer = next;
  const state = await failCheck();
  // The clock still stands at 0, so it is the failure and not age that ends the mode. The wrong
  // format counts as unanswered, yet unlike a 503 it doesn't leave the mode in force.
  expect([isUsable(), state.refreshing, state.unanswered]).toEqual([false, false, fate === 'unanswered']);
  expect(state.projection === null).toBe(fate === 'dropped');
  expect(state.error).toContain(text);
});

test('a role without the field of the trainer in force is not taken', async () => {
  const { effective_trainer_id: _, ...older } = role();
  answer = () => older as CoachingRole;
  await expect(check()).rejects.toThrow('Неполный режим.');
});

test('a check that is overtaken publishes nothing and fails whoever waits for it', async () => {
  await check();
  // Starts a check whose reading hangs until `finish` is called, and returns a function that runs
  // `overtake` in between and gives the outcome: the state, or the error's message.
  const begin = () => {
    let finish = () => {};
    answer = () => new Promise((resolve) => (finish = () => resolve(role({ revision: 9 }))));
    const outcome = check(true).catch(({ message }: Error) => message);
    return async (overtake: () => void) => {
      // `refreshing` is set just before the reading begins. Until then `finish` is still the empty
      // function, and calling it would leave the check hanging.
      while (!store.getSnapshot().refreshing) await Promise.resolve();
      overtake();
      finish();
      return outcome;
    };
  };
  // Another member's id doesn't touch the check, which goes on to publish revision 9.
  expect(await begin()(() => store.invalidate('vera'))).toMatchObject({
    projection: { role: { revision: 9 } },
  });
  expect(await begin()(() => store.invalidate('anna'))).toBe('Состояние обновилось. Повторите проверку.');
  expect(store.getSnapshot()).toMatchObject({ checkedAt: null, refreshing: false });
  // The id is read again after the answer has come, which is how the change is noticed; the store
  // is then emptied.
  expect(await begin()(() => (signedIn = 'vera'))).toBe('Аккаунт изменился.');
  expect(store.getSnapshot()).toMatchObject({ owner: '', projection: null });
});
