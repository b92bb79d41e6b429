/*
 * Gives the plan store's tests an app with a signed-in member, a disk whose accesses can be held
 * back, and matching plans, snapshot answers, patches and write replies. A test starts with
 * `startSignedIn`, publishes through `holdSnapshot`, and awaits `settle` before it looks at the
 * disk. `relaunch` then yields an app that has to find its plans there. The sample data fit
 * together: the same member, week and meal run through the plan, the patch and the receipt.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import type { PersonalPlanWriteReply } from '../planMeals/mutationReceipt';
import type { PlanMealPatch } from '../planMeals/planMealPatch';
import { readList, readRecord, type JsonRecord } from '../read';

export const USER_ID = 'usr_solo';
/** The member's own plan of the current week. */
export const query = { userId: USER_ID };
/**
 * Spelled out instead of built with `storageKey`, so a changed key format makes tests fail. `%7C`
 * is the encoded `|` of `scopeKey`; the two in a row enclose the empty family id, and `0` and `1`
 * are the week index and `autoWeek`.
 */
export const STORED_PLAN_KEY =
  'dorvak:plan-store:snapshot:v1:usr_solo%7Cpersonal%7C%7C0%7C1%7Cv2%7Cmobile_plan';
export const INDEX_KEY = 'dorvak:plan-store:index:v1';
export const SNAPSHOT = 'GET /v2/plan/snapshot';
export const READ_ONLY = { enabled: false, baseRevision: null };

export type PlanApp = Awaited<ReturnType<typeof relaunch>>;

/** The plan store of a freshly started app; disk and service stay as they are. */
export async function relaunch() {
  // The restart comes before the imports, and these are dynamic, because a static import would
  // keep the modules of the app before it.
  restartApp();
  return {
    ...(await import('./planStore')),
    ...(await import('./planRefresh')),
    ...(await import('./notePlanChanged')),
    ...(await import('./planReceipts')),
    ...(await import('./legacyPlanPublish')),
    ...(await import('./planRequestCache')),
  };
}

export async function startSignedIn() {
  // The clock is set before the app starts, to a moment within the week that `smallPlan` names by
  // its Monday.
  jest.useFakeTimers({ now: new Date('2026-03-11T10:00:00Z') });
  const service = startService();
  const app = await relaunch();
  await signIn(service, 'solo');
  return { app, service };
}

/** Lets the store's background writes finish. */
export const settle = () => jest.advanceTimersByTimeAsync(0);

export const storedPlanKeys = () =>
  [...disk.entries.keys()].filter((key) => key.includes('plan-store:snapshot'));
export const storedIndex = (): unknown[] => JSON.parse(disk.entries.get(INDEX_KEY) ?? '[]');

/** Holds back the next access of this kind to a key with this beginning. */
export function holdDisk(kind: 'get' | 'set' | 'remove', keyPrefix: string) {
  // The promise's executor runs at once, so `release` is already the real resolver when it is
  // returned.
  let release = () => {};
  const released = new Promise<void>((resolve) => (release = resolve));
  // Replaces whatever hook was set. It takes itself off at the first match, so just that access
  // waits, and a test may set another hook while it does.
  disk.before = (access) => {
    if (access.kind !== kind || !access.keys.some((key) => key.startsWith(keyPrefix))) return;
    disk.before = () => {};
    return released;
  };
  return release;
}

/** Two days of two meals. */
export function smallPlan(fields: JsonRecord = {}): JsonRecord {
  const meal = (name: string, kcal: number) => ({
    title: name,
    items: [{ name, grams: 100 }],
    totals: { kcal, p: 10, f: 5, c: 20 },
  });
  const day = () => ({ meals: [meal('Овсянка', 300), meal('Гречка', 400)], totals: { kcal: 700 } });
  return { user_id: USER_ID, week_index: 2, week_key: '2026-03-09', week_plan: [day(), day()], ...fields };
}

/**
 * Later `headers` override the defaults. The generation time is the fake clock's at the moment of
 * the call.
 */
export function snapshotResponse(
  revision: number,
  headers: Record<string, string> = {},
  body: unknown = smallPlan(),
) {
  return new Response(JSON.stringify(body), {
    headers: {
      ETag: '"a"',
      'X-Plan-Snapshot-Schema-Version': '1',
      'X-Plan-Mutation-Contract-Version': '1',
      'X-Plan-Personal-Revision': String(revision),
      'X-Plan-Generated-At': new Date().toISOString(),
      ...headers,
    },
  });
}

/**
 * The plan is in memory on return, while its disk write still needs `settle`. Null means the store
 * refused the revision.
 */
export function holdSnapshot(app: PlanApp, revision: number, plan = smallPlan()) {
  const response = snapshotResponse(revision);
  return app.publishPlanStoreSnapshot({ query, plan, source: 'snapshot_endpoint', response });
}

/** Makes the second day's first meal 150 g of cottage cheese. */
export function cottageCheesePatch(fields: JsonRecord = {}, weekKey = '2026-03-09'): PlanMealPatch {
  return {
    patch_id: 'patch-1',
    patch_kind: 'recipe',
    target: { week_key: weekKey, week_index: 2, day_index: 1, meal_index: 0 },
    expected_before: { fingerprint: 'abcdef12' },
    operations: [{ op: 'replace_meal_items' }],
    materialized_items: [{ name: 'Творог', grams: 150, per100: { kcal: 121, p: 17.25, f: 5, c: 1.8 } }],
    ...fields,
  };
}

/** The meal that `cottageCheesePatch` points at. */
export function targetMeal(plan: JsonRecord | null | undefined): JsonRecord {
  const day = readRecord(readList(plan?.week_plan)[1]);
  return readRecord(readList(day.meals)[0]);
}

export function writeReply(
  baseRevision: number,
  { patch = cottageCheesePatch(), kind = 'plan.recipe_patch.apply.v1' } = {},
): PersonalPlanWriteReply {
  // The same pair stands in the reply, in the receipt and in its nested revisions; a base of 10
  // gives 11 throughout.
  const revisions = { base_revision: baseRevision, new_revision: baseRevision + 1 };
  return {
    ok: true,
    ...revisions,
    delta: { patch },
    mutation_receipt: {
      schema_version: 'mutation_receipt.v1',
      receipt_id: 'receipt-1',
      request_id: 'request-1',
      mutation_kind: kind,
      status: 'applied',
      owner_scope: 'personal',
      owner_id: USER_ID,
      revision_kind: 'personal_plan',
      ...revisions,
      base_revisions: { personal_revision: revisions.base_revision },
      new_revisions: { personal_revision: revisions.new_revision },
    },
  };
}
