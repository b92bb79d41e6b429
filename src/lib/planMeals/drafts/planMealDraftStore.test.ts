import { disk, type DiskAccess } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { DAY_MS } from '../../clock';
import { fnv1a } from '../../hash';

const NOW = Date.parse('2026-03-11T10:00:00Z');
const query = { userId: 'usr_solo', ymd: '2026-03-11', listScope: 'plan_day', mealSlot: 'lunch' };
const dinner = { ...query, mealSlot: 'dinner' };
const KEY = 'dorvak.planMealDraft.v1:usr_solo%1F2026-03-11%1Fplan_day%1Flunch';
const rice = (grams: number) => [{ name: 'Рис', grams }];

let app: typeof import('./planMealDraftStore');

const pass = (ms = 0) => jest.advanceTimersByTimeAsync(ms);
const stored = () => JSON.parse(disk.entries.get(KEY) ?? 'null');

async function relaunch() {
  await pass();
  jest.clearAllTimers();
  restartApp();
  app = await import('./planMealDraftStore');
}

async function relaunchWithStoredDraft() {
  const draft = app.publishPlanMealDraft({ query, items: rice(150) });
  await relaunch();
  return draft;
}

function holdNext(kind: DiskAccess['kind']) {
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  disk.before = (access) => {
    if (access.kind !== kind) return;
    disk.before = () => {};
    return released;
  };
  return release;
}

/** The next read takes its values at once, and hands them over on release. */
async function answerLate(method: 'get' | 'getMany') {
  const { keyValueStore } = await import('@/platform/keyValueStore');
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  const read = (key: string) => disk.entries.get(key) ?? null;
  const late = <Value>(value: Value) => released.then(() => value);
  if (method === 'get') jest.spyOn(keyValueStore, 'get').mockImplementationOnce((key) => late(read(key)));
  else jest.spyOn(keyValueStore, 'getMany').mockImplementationOnce((keys) => late(keys.map(read)));
  return release;
}

beforeEach(async () => {
  jest.useFakeTimers({ now: NOW });
  await relaunch();
});

test('an edit is there at once for every screen of its meal, and comes back after a restart', async () => {
  const [onLunch, onDinner] = [jest.fn(), jest.fn()];
  app.subscribePlanMealDraft(query, onLunch);
  app.subscribePlanMealDraft(dinner, onDinner);

  const draft = app.publishPlanMealDraft({
    query: { ...query, ymd: '2026-03-11T12:00:00', mealSlot: ' lunch ' },
    items: rice(150),
    baseRevision: 'snapshot_1',
  });

  const scopeHash = fnv1a(Object.values(query).join('\u001f')).toString(36);
  expect(draft).toEqual({
    schema_version: 1,
    draft_id: `pmd_${scopeHash}_${NOW.toString(36)}_1`,
    user_id: 'usr_solo',
    ymd: '2026-03-11',
    list_scope: 'plan_day',
    meal_slot: 'lunch',
    base_revision: 'snapshot_1',
    updated_at: NOW,
    item_hash: fnv1a('[{"name":"Рис","grams":150}]').toString(36),
    dirty: true,
    source: 'local_edit',
    items: rice(150),
  });
  expect(app.getPlanMealDraft(query)).toBe(draft);
  expect(onLunch.mock.calls).toEqual([[draft]]);
  expect(onDinner).not.toHaveBeenCalled();

  await relaunch();
  expect(app.getPlanMealDraft(query)).toBeNull();
  app.subscribePlanMealDraft(query, onLunch);
  expect(await Promise.all([1, 2].map(() => app.hydratePlanMealDraft(query)))).toEqual([draft, draft]);
  expect(onLunch).toHaveBeenCalledTimes(2);
  expect(app.getPlanMealDraftById(draft?.draft_id)).toEqual(draft);
});

test('a draft keeps its id through edits, and loses it when it is cleared', async () => {
  const heard = jest.fn();
  const first = app.publishPlanMealDraft({ query, items: rice(150) });
  const unsubscribe = app.subscribePlanMealDraft(query, heard);
  const second = app.publishPlanMealDraft({ query, items: [], dirty: false, source: 'server_projection' });
  expect(second).toMatchObject({ dirty: false, source: 'server_projection', base_revision: null });
  expect(app.getPlanMealDraftById(first?.draft_id)).toBe(second);

  app.clearPlanMealDraft(query);
  expect(await app.hydratePlanMealDraft(query)).toBeNull();
  expect(stored()).toBeNull();

  unsubscribe();
  app.publishPlanMealDraft({ query, items: rice(90) });
  expect(app.getPlanMealDraftById(first?.draft_id)).toBeNull();
  expect(heard.mock.calls).toEqual([[second], [null]]);
});

test('a query without a meal names no draft', async () => {
  const blank = { ...query, mealSlot: ' ' };
  expect(app.publishPlanMealDraft({ query: blank, items: rice(150) })).toBeNull();
  expect(await app.hydratePlanMealDraft(blank)).toBeNull();
  expect(disk.entries.size).toBe(0);
});

test('an edit outlasts a broken listener, and stays in memory when the disk fails', async () => {
  const heard = jest.fn();
  app.subscribePlanMealDraft(query, () => JSON.parse('broken'));
  app.subscribePlanMealDraft(query, heard);
  disk.before = () => Promise.reject(new Error('I/O error'));

  const draft = app.publishPlanMealDraft({ query, items: rice(150) });
  await pass(250);

  expect(heard).toHaveBeenCalledWith(draft);
  expect(await app.hydratePlanMealDraft(query)).toBe(draft);
  await expect(app.clearAllPlanMealDrafts()).rejects.toThrow('I/O error');
});

test('a draft that a listener clears on hearing of it does not stay on the disk', async () => {
  app.subscribePlanMealDraft(query, (draft) => draft && app.clearPlanMealDraft(query));
  await relaunchWithStoredDraft();
  expect(stored()).toBeNull();
});

describe('loading a stored draft', () => {
  test.each([
    ['of another member', { user_id: 'usr_ward' }],
    ['of another version', { schema_version: 2 }],
    ['without a list of items', { items: {} }],
    ['without a time', { updated_at: 'yesterday' }],
    ['older than 14 days', { updated_at: NOW - 14 * DAY_MS - 1 }],
  ])('one %s is removed', async (_name, fields) => {
    await relaunchWithStoredDraft();
    disk.entries.set(KEY, JSON.stringify({ ...stored(), ...fields }));
    expect(await app.hydratePlanMealDraft(query)).toBeNull();
    await pass();
    expect(stored()).toBeNull();
  });

  test('a failed read leaves it for the next try', async () => {
    const draft = await relaunchWithStoredDraft();
    disk.before = () => Promise.reject(new Error('I/O error'));
    expect(await app.hydratePlanMealDraft(query)).toBeNull();
    disk.before = () => {};
    expect(await app.hydratePlanMealDraft(query)).toEqual(draft);
  });

  test.each([
    ['a second later', 1000],
    ['with the clock set back', -DAY_MS],
  ])('what is typed meanwhile, %s, is not lost', async (_name, shiftMs) => {
    await relaunchWithStoredDraft();
    const release = await answerLate('get');
    const hydration = app.hydratePlanMealDraft(query);
    await pass();

    jest.setSystemTime(NOW + shiftMs);
    const typed = app.publishPlanMealDraft({ query, items: rice(120) });
    release();

    expect(await hydration).toBe(typed);
    expect(app.getPlanMealDraft(query)).toBe(typed);
  });

  test.each([
    ['its meal is confirmed', () => app.clearPlanMealDraft(query)],
    ['the account is purged', () => app.clearAllPlanMealDrafts()],
  ])('it does not come back when meanwhile %s', async (_name, clear) => {
    await relaunchWithStoredDraft();
    const release = await answerLate('get');
    const hydration = app.hydratePlanMealDraft(query);
    await pass();

    await clear();
    release();

    expect(await hydration).toBeNull();
    expect(app.getPlanMealDraft(query)).toBeNull();
  });
});

test('a purge tells every screen, takes nothing else, and lets no draft slip back while it runs', async () => {
  const heard = jest.fn();
  disk.entries.set('has_seen_welcome', 'true');
  app.publishPlanMealDraft({ query, items: rice(150) });
  app.subscribePlanMealDraft(query, heard);
  await pass();

  const release = holdNext('keys');
  const purge = app.clearAllPlanMealDrafts();
  const hydration = app.hydratePlanMealDraft(query);
  await pass();
  release();
  await purge;

  expect(await hydration).toBeNull();
  expect(heard.mock.calls).toEqual([[null]]);
  expect([...disk.entries.keys()]).toEqual(['has_seen_welcome']);
});

describe('ageing', () => {
  test('a draft lives for exactly 14 days', async () => {
    const draft = app.publishPlanMealDraft({ query, items: rice(150) });
    await pass(14 * DAY_MS);
    expect(app.getPlanMealDraft(query)).toBe(draft);
    await pass(1);
    expect(app.getPlanMealDraftById(draft?.draft_id)).toBeNull();

    app.publishPlanMealDraft({ query: dinner, items: [] });
    await pass(250);
    expect(stored()).toBeNull();
  });

  test('a burst of edits costs one prune, which keeps the newest 32 and drops what is unreadable', async () => {
    const accesses = jest.spyOn(disk, 'before');
    disk.entries.set('dorvak.planMealDraft.v1:torn', '{"sche');
    app.publishPlanMealDraft({ query, items: rice(150) });
    for (let slot = 1; slot <= 32; slot++) {
      await pass(1);
      app.publishPlanMealDraft({ query: { ...query, mealSlot: `slot_${slot}` }, items: [] });
    }
    expect(app.getPlanMealDraft(query)).not.toBeNull();

    await pass(1000);

    expect(app.getPlanMealDraft(query)).toBeNull();
    expect(stored()).toBeNull();
    expect(disk.entries.size).toBe(32);
    expect(accesses.mock.calls.filter(([{ kind }]) => kind === 'keys')).toHaveLength(1);
  });

  test('a prune spares an old draft that was edited after the prune had read it', async () => {
    await relaunchWithStoredDraft();
    await pass(15 * DAY_MS);
    const release = await answerLate('getMany');
    app.publishPlanMealDraft({ query: dinner, items: [] });
    await pass(250);

    app.publishPlanMealDraft({ query, items: rice(120) });
    release();
    await pass();

    expect(stored().items).toEqual(rice(120));
  });
});
