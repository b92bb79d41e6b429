/*
 * Runs the plan loader with a real tab store and painter against the in-memory service. The tests
 * cover how calls share a request, when the loading line shows, when an answer is reused, and how
 * refusals reach both the tab and the caller. Counting GET /plan tells reuse from a new request.
 */
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import { pass, signedIn } from './planTab.fixture';

/** The loader with nothing but the painter beside it. */
async function startLoader() {
  const service = await signedIn();
  const tab = (await import('./planTabStore')).createPlanTabStore();
  const paint = (await import('./planPainter')).paintPlans(tab);
  const refreshPlan = (await import('./planLoader')).createPlanLoader(tab, paint);
  const profile = await (await import('@/lib/profile/profileStore')).getCachedProfile();
  tab.open();
  tab.set({ activePlanUserId: 'usr_solo', profile });
  // Another weight gives another query, so calls with this profile do not join those with the
  // usual one.
  const heavier = { ...profile, basic: { ...profile.basic, weight: 99 } };
  return { service, tab, refreshPlan, profile, heavier };
}

test('two calls for the same query share one request', async () => {
  const { service, refreshPlan } = await startLoader();
  // The delay keeps the first request open while the second call arrives.
  service.fault('GET /plan', { delayMs: 500 });

  const calls = Promise.all([refreshPlan(), refreshPlan({ background: true })]);
  await pass(1000);

  const [one, other] = await calls;
  expect(one).toBe(other);
  expect(service.requests('GET /plan')).toHaveLength(1);
});

test('the loading line goes with the last call that the member waits for, whatever runs in the background', async () => {
  const { service, tab, refreshPlan, heavier } = await startLoader();
  // Holds are taken up in order, the first by the background call. That call needs the heavier
  // profile: with the same query the second call would join it, and foreground.arrived would wait
  // for a request that is not sent.
  const [background, foreground] = [service.hold('GET /plan'), service.hold('GET /plan')];
  void refreshPlan({ background: true, profile: heavier });
  await background.arrived;
  expect(tab.get().isRequestingPlan).toBe(false);

  const call = refreshPlan();
  await foreground.arrived;
  expect(tab.get().isRequestingPlan).toBe(true);
  foreground.release();
  await call;
  expect(tab.get().isRequestingPlan).toBe(false);
});

test('an answer is reused for the same query within its time, also when its caller had left', async () => {
  const { service, refreshPlan, heavier } = await startLoader();
  let isAlive = true;
  const answer = service.hold('GET /plan');
  const call = refreshPlan({ isAlive: () => isAlive });
  await answer.arrived;
  // The caller leaves after the request has gone out, so load still receives the answer but does
  // not paint it.
  isAlive = false;
  answer.release();
  await call;
  await pass(59_000);

  const requestsAfter = async (options: Parameters<typeof refreshPlan>[0]) => {
    await refreshPlan({ cacheMaxAgeMs: 60_000, ...options });
    return service.requests('GET /plan').length;
  };
  expect(await requestsAfter({})).toBe(1);
  await pass(1000);
  expect(await requestsAfter({})).toBe(2);
  expect(await requestsAfter({ profile: heavier })).toBe(3);
});

test('a stored plan is shown while the first request is under way', async () => {
  const { service, tab, refreshPlan } = await startLoader();
  await refreshPlan();
  // Empties the tab and the loader's own memory, while the stored plan stays on the device.
  tab.clearPlanAccountState({ activePlanUserId: 'usr_solo', profile: tab.get().profile });
  // Two minutes are past the 60 seconds allowed for an answer, so a request is sent, yet within
  // the ten minutes allowed for painting a stored plan.
  await pass(120_000);
  const answer = service.hold('GET /plan');

  // The held request cannot have answered yet, so the first row checked below comes from the
  // stored plan. A cacheMaxAgeMs above 0 is what permits that paint.
  void refreshPlan({ cacheMaxAgeMs: 60_000 });
  await answer.arrived;

  expect(tab.get().shownRows[0]?.ymd).toBe('2026-03-09');
});

// The last case has "network" in its body, yet must be told as a plan that did not load and not as
// a lost connection.
test.each([
  [{ status: 401, body: 'no' }, SIGN_IN_TEXT],
  [{ status: 403, body: 'auth_required' }, SIGN_IN_TEXT],
  [
    { status: 400, body: 'upstream network' },
    'Не удалось загрузить план. Потяни экран вниз, чтобы повторить.',
  ],
])('a refusal %j is told and passed on, and the plan stays', async (fault, planError) => {
  const { service, tab, refreshPlan } = await startLoader();
  const apiPlan = await refreshPlan();
  service.fault('GET /plan', fault);

  // A background call shows no loading line, but its failure is still written to the tab as well
  // as thrown.
  await expect(refreshPlan({ background: true })).rejects.toThrow('PLAN');

  expect(tab.get()).toMatchObject({ apiPlan, planError });
});

// Each profile breaks one precondition: no id, no usable weight, or an inner id other than the
// signed-in member's. All are refused before GET /plan is sent.
test.each([
  [{ user_id: '', weight: 80 }, 'Чтобы продолжить, войдите по email в профиле.'],
  [{ user_id: 'usr_solo', weight: 0 }, 'В профиле не найден корректный вес.'],
  [
    { user_id: 'usr_ward', weight: 80 },
    'Локальный профиль относится к другому аккаунту. Открой профиль и войди заново.',
  ],
])('the profile %j sends nothing', async (basic, planError) => {
  const { service, tab, refreshPlan, profile } = await startLoader();

  await expect(refreshPlan({ profile: { ...profile, basic, user_id: 'usr_solo' } })).rejects.toThrow(
    planError,
  );

  expect(tab.get().planError).toBe(planError);
  expect(service.requests('GET /plan')).toEqual([]);
});
