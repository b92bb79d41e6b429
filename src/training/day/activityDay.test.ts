import { MINUTE_MS } from '@/lib/clock';
import { requestPersonalPlan } from '@/lib/plan/requestPersonalPlan';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { getPersonalPlanMutationCapability, getPlanStoreState } from '@/lib/planStore/planStore';
import { getFullProfile } from '@/lib/profile/profileStore';
import { alerts } from '@/platform/alerts';
import { keyValueStore } from '@/platform/keyValueStore';
import { network } from '@/platform/http.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { shownCandidates } from '../exercise/candidates';
import { cancelTrainingPatch, createSubstitutions } from '../exercise/createSubstitutions';
import { exerciseDetailParams, readExerciseDetail } from '../exercise/exerciseDetail';
import { getTrainingExerciseInsight } from '../insightsClient';
import { sendExerciseResult } from '../sets/completionClient';
import { createSetLog } from '../sets/createSetLog';
import { formatExerciseResultSummary } from '../sets/exerciseResults';
import { EMPTY_DRAFT, exerciseResultPayload } from '../sets/setDrafts';
import { activityDayOf, readDayRoute } from './activityDay';

const SAVE = 'POST /training/complete';
const settle = () => jest.advanceTimersByTimeAsync(1000);

/** Today's workout, of a member with a strength goal unless another is named. */
async function openDay(who = 'trainer') {
  jest.useFakeTimers({ now: new Date('2026-03-11T09:00:00') });
  alerts.clear();
  const service = startService();
  await service.control('POST /__control/plan/day', { email: who, week_index: 3, day_index: 0 });
  const userId = (await signIn(service, who)).user_id;
  await refreshPlanSnapshot({ userId });
  const route = readDayRoute({ user_id: userId, ymd: '2026-03-11' });
  const day = () => activityDayOf(route, getPlanStoreState({ userId }).plan)!;
  const entry = (at: number) => day().entries[at]!;
  const log = createSetLog(day());

  function save(at: number, reps: string[], kg = '') {
    log.toggleExerciseSets(entry(at));
    reps.forEach((count, set) => {
      log.updateExerciseSetDraft(entry(at).key, set, 'actual_reps', count);
      log.updateExerciseSetDraft(entry(at).key, set, 'weight_kg', kg);
    });
    void log.saveExerciseSets(day(), entry(at));
  }

  async function reopenLog() {
    const reopened = createSetLog(day());
    await reopened.recallUnsent();
    return reopened;
  }

  const fact = (at: number) => formatExerciseResultSummary(entry(at).result, entry(at).item);
  return { service, day, entry, log, save, reopenLog, fact };
}

test.each(['trainer', 'solo'])(
  'two exercises that %s saves at once both reach the held plan',
  async (who) => {
    const { service, entry, save, fact } = await openDay(who);
    const first = entry(1).item;
    service.fault('GET /', { delayMs: 1500, times: 20 });
    service.fault(SAVE, { delayMs: 1500, times: 2 });
    save(1, ['8', '8', '7'], '47,5');
    await settle();
    save(2, ['10', '10', '10']);
    await jest.advanceTimersByTimeAsync(MINUTE_MS);
    expect([fact(1), fact(2)]).toEqual(['8 / 8 / 7 · 47.5 кг', '10 / 10 / 10']);
    expect(entry(1).item.exercise_id).toBe(first.exercise_id);
  },
);

test('sets saved without a connection wait on the phone, and each arrives once when saved again', async () => {
  const { service, day, entry, save, reopenLog, fact } = await openDay();
  network.online = false;
  for (const at of [1, 2, 3]) save(at, [`${at}`]);
  await settle();
  network.online = true;

  const log = await reopenLog();
  await settle();
  expect(service.requests(SAVE)).toEqual([]);
  for (const at of [1, 2, 3]) void log.saveExerciseSets(day(), entry(at));
  await settle();
  expect([1, 2, 3].map(fact)).toEqual(['1', '2', '3']);
  expect(service.requests(SAVE)).toHaveLength(3);
  expect((await reopenLog()).get().exercises).toEqual({});
});

test('a result stays in the day, and meals editable, when the connection goes right after the save', async () => {
  const { service, day, save, fact } = await openDay();
  service.fault('GET /', { lose: 'request', times: 20 });
  save(1, ['8'], '47,5');
  save(2, ['10']);
  await jest.advanceTimersByTimeAsync(MINUTE_MS);
  expect([fact(1), fact(2)]).toEqual(['8 · 47.5 кг', '10']);
  expect(getPersonalPlanMutationCapability({ userId: day().userId }).enabled).toBe(true);
});

test('sets that were typed and not saved outlive the app, unless they were deleted again', async () => {
  const { entry, log, reopenLog } = await openDay();
  const type = (at: number, reps: string) => {
    log.updateExerciseSetDraft(entry(at).key, 0, 'actual_reps', reps);
  };
  [1, 2].forEach((at) => log.toggleExerciseSets(entry(at)));
  type(1, '8');
  type(2, '9');
  type(2, '');
  const kept = (await reopenLog()).get().exercises;
  expect(Object.keys(kept)).toEqual([entry(1).key]);
  expect(kept[entry(1).key]).toMatchObject({ drafts: [{ actual_reps: '8' }, {}, {}], unsent: 'on_phone' });
});

test.each([0, 1])(
  'sets saved on another phone are in the drawer that was opened before, also after %i saves here',
  async (saves) => {
    const { day, entry, log, save } = await openDay('solo');
    log.toggleExerciseSets(entry(1));
    log.addExerciseSetDraft(entry(1));
    log.toggleExerciseSets(entry(1));
    if (saves) save(1, ['8']);
    await settle();
    const { item, index, key } = entry(1);
    await sendExerciseResult(
      day(),
      exerciseResultPayload(item, index, [{ ...EMPTY_DRAFT, actual_reps: '10' }]),
    );
    await jest.advanceTimersByTimeAsync(MINUTE_MS);

    log.toggleExerciseSets(entry(1));
    await settle();
    log.takeResult(entry(1));
    expect(log.get().exercises[key]?.drafts[0]?.actual_reps).toBe('10');
  },
);

test('weights typed ahead are still there for the next set after the first was saved', async () => {
  const { day, entry, log } = await openDay('solo');
  const { key } = entry(1);
  log.toggleExerciseSets(entry(1));
  [0, 1, 2].forEach((set) => log.updateExerciseSetDraft(key, set, 'weight_kg', '47,5'));
  log.updateExerciseSetDraft(key, 0, 'actual_reps', '8');
  void log.saveExerciseSets(day(), entry(1));
  await jest.advanceTimersByTimeAsync(MINUTE_MS);

  log.toggleExerciseSets(entry(1));
  log.takeResult(entry(1));
  expect(log.get().exercises[key]?.drafts.map(({ weight_kg }) => weight_kg)).toEqual([
    '47.5',
    '47.5',
    '47.5',
  ]);
});

test('sets that wait on the phone stay with their exercise when the plan puts another before it', async () => {
  const { service, day, log, reopenLog } = await openDay('solo');
  const squat = () => day().entries.find(({ item }) => item.exercise_id === 'squat_barbell')!;
  expect(squat().index).toBe(1);
  log.toggleExerciseSets(squat());
  log.updateExerciseSetDraft(squat().key, 0, 'actual_reps', '8');
  await service.call('solo', 'PUT /strength/goal/me', {
    enabled: true,
    exercise_id: 'bench_barbell',
    knows_current_level: true,
    current_weight_kg: 70,
    current_extra_weight_kg: null,
    current_reps: 5,
    goal_weight_kg: 90,
    goal_extra_weight_kg: null,
    goal_reps: 5,
    updated_at: new Date().toISOString(),
  });
  await refreshPlanSnapshot({ userId: day().userId }, { force: true });
  expect(squat().index).toBe(2);
  expect((await reopenLog()).get().exercises[squat().key]?.drafts[0]?.actual_reps).toBe('8');
});

test('a save that hangs is on the phone already, and gives the button back', async () => {
  const { service, entry, log, save, reopenLog } = await openDay();
  service.hold(SAVE, 'request');
  save(1, ['8']);
  await settle();
  expect((await reopenLog()).get().exercises[entry(1).key]?.drafts[0]?.actual_reps).toBe('8');
  await jest.advanceTimersByTimeAsync(MINUTE_MS);
  expect(log.get().exercises[entry(1).key]).toMatchObject({ saving: false, unsent: 'on_phone' });
});

test.each(['answered', 'lost'])(
  'a save that is %s after another member has signed in leaves nothing on the phone',
  async (end) => {
    const { service, day, save } = await openDay();
    const { userId } = day();
    const answer = service.hold(SAVE);
    save(1, ['8']);
    await settle();
    await signIn(service, 'solo');
    const planRequests = service.requests('GET /plan').length;
    if (end === 'lost') answer.lose();
    else answer.release();
    await settle();
    expect((await keyValueStore.keys()).filter((key) => key.includes('unsentSets'))).toEqual([]);
    expect(getPlanStoreState({ userId }).plan).toBeNull();
    expect(service.requests('GET /plan')).toHaveLength(planRequests);
  },
);

test('the next week’s day of the same index is not taken for the day that is being trained', () => {
  const payload = JSON.stringify({ workout: { items: [{ id: 'row' }] } });
  const route = readDayRoute({ ymd: '2026-03-08', day: '6', week_key: '2026-03-02', day_payload: payload });
  const plan = { week_plan: [{ ymd: '2026-03-15', day_index: 6, workout: { items: [{ id: 'squat' }] } }] };
  expect(activityDayOf(route, { ...plan, week_key: '2026-03-09' })?.entries[0]?.key).toBe('0:row');
  expect(activityDayOf(route, plan)?.entries[0]?.key).toBe('0:squat');
});

test('a substitution reaches the day, is refused once sets are saved, and is listed when it stops fitting', async () => {
  const { service, day, entry, save } = await openDay();
  async function swap(at: number) {
    alerts.clear();
    const detail = readExerciseDetail(JSON.stringify(exerciseDetailParams(day(), entry(at))));
    const insight = await getTrainingExerciseInsight(detail.exerciseId, detail.context);
    const [candidate] = shownCandidates(insight!.candidates, detail);
    await createSubstitutions(detail, () => {}).applyCandidate(candidate!);
    return alerts.current()?.title;
  }

  const askFromAnotherScreen = async () => requestPersonalPlan(day().userId, await getFullProfile());
  await askFromAnotherScreen();
  const planned = entry(2).item.name;
  expect(await swap(2)).toBe('Замена сохранена');
  expect(entry(2).item.replaced_from_name).toBe(planned);
  expect(JSON.stringify(await askFromAnotherScreen())).toContain('replaced_from_name');
  network.online = false;
  alerts.clear();
  await cancelTrainingPatch(String(entry(2).item.training_plan_patch_id), day().owner);
  expect(alerts.current()?.title).toBe('Ответ не пришёл');
  network.online = true;
  service.fault('POST /training/insights/substitution-apply', { lose: 'answer' });
  expect(await swap(4)).toBe('Ответ не пришёл');
  await settle();
  expect(entry(4).item.replaced_from_name).toBeTruthy();
  // A gateway that has given up waiting answers without the patch too.
  service.tamper('DELETE /training/insights', () => ({}));
  await cancelTrainingPatch(String(entry(4).item.training_plan_patch_id), day().owner);
  await settle();
  expect(entry(4).item.replaced_from_name).toBeUndefined();
  save(3, ['8']);
  await settle();
  expect(await swap(3)).toBe('Замена не применена');

  await service.control('POST /__control/plan/skip-substitutions', { email: 'trainer' });
  await refreshPlanSnapshot({ userId: day().userId }, { force: true });
  expect(day().skippedPatches[0]?.reason).toBe('План уже изменился: исходное упражнение не совпало.');
});

test('taking a substitution back is not sent as the member who has signed in meanwhile', async () => {
  const { service, day } = await openDay();
  const { owner } = day();
  await signIn(service);
  await cancelTrainingPatch('patch_1', owner);
  expect(service.attempts('DELETE /training')).toEqual([]);
});
