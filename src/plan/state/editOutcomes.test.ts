/*
 * Follows one queued change of today's lunch, from 200 g to 120 g, through the ways it can end:
 * waiting, accepted, in conflict or refused. The setup prepares the offer, starts the outbox and
 * opens the tab; edit then queues the change and lets time pass. Many checks read the states the
 * tab has drawn and not only the last one, because a short jump back to 200 g would be gone by the
 * end.
 */
import { readRecords } from '@/lib/read';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { offerPatch } from '@testing/planOffers';
import {
  mealsOf,
  openPlanTab,
  pass,
  restart,
  rowOf,
  SETTLED_MS,
  signedIn,
  TODAY,
  type OpenTab,
} from './planTab.fixture';
import type { PlanTabState } from './planTabState';

const APPLY = 'POST /plan/remaining-meal/rebalance/apply';

const lunchGrams = (state: PlanTabState) => readRecords(mealsOf(rowOf(state, TODAY))[1]?.items)[0]?.grams;
/**
 * A Set keeps each amount once, in order of first appearance: 200, 120, 200 would read as 200,
 * 120. It shows which amounts were drawn since a given point, but not a return to an earlier one.
 */
const gramsDrawn = (tab: OpenTab, from = 0) => [
  ...new Set(tab.drawn.slice(from).map(lunchGrams).filter(Boolean)),
];

/**
 * Called again after each restart(), so the modules are imported here and the handlers registered
 * anew. Later steps must use the object returned last.
 */
async function startOutbox() {
  (await import('@/lib/mutationOutbox/handlers/defaultHandlers')).registerDefaultMutationOutboxHandlers();
  return {
    ...(await import('@/lib/mutationOutbox/runtime')),
    ...(await import('@/lib/planMeals/personalPatchMutations')),
    ...(await import('@/platform/alerts')),
  };
}

/** The tab shows 200 g at lunch, and `edit` queues a change to 120 g. */
async function tabWithOffer() {
  const service = await signedIn();
  const offer = await offerPatch(service, { from_grams: 200, to_grams: 120 });
  const app = await startOutbox();
  const tab = await openPlanTab();
  // The default wait gives the outbox time to finish its attempt. Tests that hold back a plan
  // answer pass 1000 ms, to act while it is still out.
  async function edit(waitMs = SETTLED_MS) {
    await app.enqueueRemainingMealRebalanceToPlanMutation(offer);
    await pass(waitMs);
  }
  return { service, app, tab, edit };
}

test('an edit made offline stays through tabs, a pull and a restart, and a conflict takes it back once', async () => {
  const { service, tab, edit } = await tabWithOffer();
  network.online = false;
  await edit();
  const drawnBefore = tab.drawn.length;
  await tab.refocus();
  await tab.refocus();
  await tab.pull();
  expect(gramsDrawn(tab, drawnBefore)).toEqual([120]);

  restart();
  const app = await startOutbox();
  const reopened = await openPlanTab();
  expect(gramsDrawn(reopened)).toEqual([120]);

  // Moves the service's plan on while the edit waits, so the edit is based on an old revision when
  // it is finally sent.
  await service.control('POST /__control/plan/revision', { email: 'solo' });
  network.online = true;
  void app.activateMutationOutboxAccount();
  // Ten minutes leave room for repeated attempts; after the one alert is dismissed, no other may
  // stand behind it.
  await pass(600_000);

  const alert = app.alerts.current();
  expect(alert?.title).toBe('План уже изменился');
  if (alert) app.alerts.dismiss(alert);
  expect(app.alerts.current()).toBeNull();
  expect(lunchGrams(reopened.get())).toBe(200);
  expect(await app.getMutationOutboxOperations()).toEqual([]);
  expect(service.requests('GET /plan')).toHaveLength(1);
});

test('a plan fetched while the edit waits does not hide it', async () => {
  const { service, tab, edit } = await tabWithOffer();
  // The edit's request is lost each time, so it stays queued while the pull brings a plan that
  // still has 200 g. The waiting change has to be laid over that plan.
  service.fault(APPLY, { lose: 'request', times: 99 });
  await edit();
  const drawnBefore = tab.drawn.length;

  await tab.pull();
  await pass(60_000);
  await tab.refocus();

  expect(service.requests('GET /plan')).toHaveLength(1);
  expect(gramsDrawn(tab, drawnBefore)).toEqual([120]);
});

test('an accepted edit brings the plan once, silently, and never jumps back', async () => {
  const { service, app, tab, edit } = await tabWithOffer();
  await edit();

  // Works on the full list of draws, unlike gramsDrawn: one or more 200s, then only 120s. A single
  // 200 after the first 120 breaks the match.
  expect(tab.drawn.map(lunchGrams).filter(Boolean).join()).toMatch(/^(200,)+(120,?)+$/);
  expect(service.requests('GET /plan')).toHaveLength(1);
  expect(app.alerts.current()).toBeNull();
  expect(tab.drawn.some(({ isRequestingPlan }) => isRequestingPlan)).toBe(false);
});

test('a plan that was asked for before the edit was accepted does not undo it', async () => {
  const { service, tab, edit } = await tabWithOffer();
  const early = service.hold('GET /plan');
  void tab.actions.refreshCurrentScreen();
  // Makes sure the plan request is out before the edit is queued; otherwise the answer released
  // later would not be an outdated one. The refresh itself is not awaited, since it cannot end
  // while its answer is held.
  await early.arrived;
  await edit(1000);

  early.release();
  await pass(SETTLED_MS);

  expect(lunchGrams(tab.get())).toBe(120);
  expect(tab.get()).toMatchObject({ isRefreshing: false, isRequestingPlan: false });
});

test('a refused edit stays in the outbox until the plan has come, and is cleared later without a second alert', async () => {
  const { service, app, tab, edit } = await tabWithOffer();
  service.fault(APPLY, { status: 422, code: 'invalid' });
  // With the plan unavailable the refused edit cannot be finished, so it must remain as 'failed'.
  // The limit of fewer than three requests keeps that state from turning into an endless series of
  // fetches.
  service.fault('GET /plan', { status: 400, times: 99 });
  await edit();

  expect(app.alerts.current()?.title).toBe('Изменение не сохранено');
  expect(lunchGrams(tab.get())).toBe(200);
  expect(await app.getMutationOutboxOperations()).toMatchObject([{ status: 'failed' }]);
  expect(service.requests('GET /plan').length).toBeLessThan(3);

  service.clearFaults();
  restart();
  const next = await startOutbox();
  await openPlanTab();
  expect(await next.getMutationOutboxOperations()).toEqual([]);
  expect(next.alerts.current()).toBeNull();
});

test('an ended edit that cannot be removed from the disk does not keep the plan coming', async () => {
  const { service, tab, edit } = await tabWithOffer();
  service.fault(APPLY, { status: 409, code: 'plan_revision_conflict' });
  // Holding the plan opens a gap between the conflict and the removal of the edit, in which the
  // disk can be made to fail. Only writes and removals throw; reads go on.
  const rebuild = service.hold('GET /plan');
  await edit(1000);
  disk.before = ({ kind }) => {
    if (kind === 'set' || kind === 'remove') throw new Error('I/O error');
  };

  rebuild.release();
  await pass(SETTLED_MS);
  await tab.refocus();

  // The ended edit could not be cleared, yet neither the wait nor the refocus may take it as a
  // reason to fetch the plan again.
  expect(service.requests('GET /plan')).toHaveLength(1);
});

test('a notice of the store that changes nothing visible draws nothing', async () => {
  await signedIn();
  const tab = await openPlanTab();
  const { refreshPlanSnapshot } = await import('@/lib/planStore/planRefresh');
  const drawnBefore = tab.drawn.length;

  // The outcome proves that the refresh really ran; without it, an unchanged number of draws would
  // show nothing.
  expect(await refreshPlanSnapshot({ userId: 'usr_solo' }, { force: true })).toMatchObject({
    outcome: 'not_modified',
  });
  await pass(SETTLED_MS);

  expect(tab.drawn).toHaveLength(drawnBefore);
});
