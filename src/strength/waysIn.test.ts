/*
 * Runs the set-up and the level check against a test service, from the first refusal to the saved
 * goal or journal entry. Each test drives the stores directly, without rendering, and judges them
 * by the routes opened, the alerts shown and what the service or plan store then holds. Faults and
 * a switched-off network stand for slow, lost and absent connections.
 */
import { pause } from '@/lib/clock';
import { localToday } from '@/lib/localDay';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { getPlanStoreState } from '@/lib/planStore/planStore';
import { network } from '@/platform/http.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createLevelCheck } from './assessment/createLevelCheck';
import { createSetup } from './setup/createSetup';

let service: TestService;
let opened: string[];
const open = (route: string) => void opened.push(route);
/**
 * Keeps the part of each alert before the first colon. Taking the alerts also empties the list, so
 * a later call sees just the newer ones.
 */
const titles = () => takeAlerts().map((alert) => alert.split(':')[0]);

beforeEach(async () => {
  service = startService();
  opened = [];
  await signOut();
});

test('an empty bar is refused and an empty extra weight is none; a late goal leaves a touched form alone', async () => {
  await signIn(service, 'trainer');
  service.fault('GET /strength/goal/me', { delayMs: 200 });
  const setup = createSetup(open);
  const loading = setup.load();
  // The loop ends once the cached goal has opened the form, while the service's answer is still
  // held back by 200 ms. The edits below therefore come before the late goal.
  while (setup.get().view === 'loading') await pause(1);
  await setup.save();
  setup.chooseExercise('squat_barbell');
  setup.edit({ goalReps: '6' });
  // The late goal has now arrived. Had it refilled the form, the next save would complain of a
  // missing exercise again instead of a missing goal weight.
  await loading;
  await setup.save();
  // The 6 reps outlive the change of exercise and the empty extra weight counts as 0, so the goal
  // is complete and only the current level is lacking.
  setup.chooseExercise('weighted_dip');
  setup.edit({ knowsLevel: true });
  await setup.save();
  expect(titles()).toEqual(['Выбери дисциплину', 'Заполни цель', 'Укажи текущий уровень']);

  setup.edit({ currentReps: '3' });
  await setup.save();
  expect(opened).toEqual(['/plan/strength']);
  expect((await service.call('trainer', 'GET /strength/goal/me')).body.goal).toMatchObject({
    exercise_id: 'weighted_dip',
    current_extra_weight_kg: 0,
    goal_weight_kg: null,
    goal_reps: 6,
  });
});

test('a goal whose answer was lost stands in the plan all the same', async () => {
  const { user_id: userId } = await signIn(service);
  // Puts a week without the goal into the plan store first; the test is about that held week being
  // replaced.
  await refreshPlanSnapshot({ userId });
  const setup = createSetup(open);
  await setup.load();
  setup.chooseExercise('bench_barbell');
  setup.edit({ knowsLevel: true, currentWeight: '70', currentReps: '5', goalWeight: '90', goalReps: '5' });
  service.fault('POST /strength/setup', { lose: 'answer' });
  await setup.save();
  expect(titles()).toEqual(['Не удалось сохранить']);
  // The save doesn't wait for the plan's refresh, so the refresh gets a moment to reach the store.
  await pause(100);
  const plan = JSON.stringify(getPlanStoreState({ userId }).plan);
  expect(plan.includes('strength_focus')).toBe(true);
});

test('a level check wants enough even sets, keeps what was typed, and begins the journal', async () => {
  await signIn(service);
  const check = createLevelCheck(open);
  // With no goal set up yet, the check sends the member to the set-up, which is the first route
  // expected below.
  await check.load();
  const setup = createSetup(open);
  await setup.load();
  setup.chooseExercise('bench_barbell');
  setup.edit({ goalWeight: '80', goalReps: '5' });
  setup.chooseCheckDay('today');
  await setup.save();
  expect(opened).toEqual(['/strength-setup', '/strength-assessment']);

  await check.load();
  // Three refusals in turn: a rest before the set is filled in, a set with a weight of 0, and a
  // submit with one usable set.
  check.startRest(0);
  check.editSet(0, { weight: '47,5', reps: '8' });
  check.editSet(1, { weight: '0', reps: '8' });
  check.startRest(1);
  await check.submit();
  expect(titles()).toEqual(['Сначала закончи подход', 'Укажи нагрузку', 'Нужно больше подходов']);

  // Next to 47.5 kg, a set of 20 kg is too far off and gives a notice; 45 kg is close enough to be
  // accepted.
  check.editSet(1, { weight: '20' });
  await check.submit();
  expect(check.get().notice).toMatch(/слишком различаются/);
  check.editSet(1, { weight: '45' });
  await check.submit();
  expect(takeAlerts()).toEqual([expect.stringMatching(/^Уровень подтверждён: .* не раньше \d\d\.\d\d\.$/)]);
  const { items } = (await service.call('solo', 'GET /strength/checkins?user_id=usr_solo&limit=50')).body;
  expect(items[0]).toMatchObject({
    day_type: 'assessment',
    sets: [{ actual_weight_kg: 47.5 }, { actual_weight_kg: 45 }],
  });
});

test('without a connection the check opens from the device, and its sets wait there until they have arrived', async () => {
  await signIn(service);
  const setup = createSetup(open);
  await setup.load();
  setup.chooseExercise('bench_barbell');
  setup.edit({ goalWeight: '80', goalReps: '5' });
  await setup.save();
  const online = createLevelCheck(open);
  await online.load();
  // The set-up puts the check on tomorrow by default. Moving it while online lets the offline load
  // below prove that the device holds the new date.
  await online.moveToToday();
  online.close();

  network.online = false;
  const inGym = createLevelCheck(open);
  await inGym.load();
  expect(inGym.get()).toMatchObject({ isStale: true, check: { scheduled_ymd: localToday() } });
  [0, 1, 2].forEach((at) => inGym.editSet(at, { weight: '50', reps: '8' }));
  await inGym.submit();
  expect(titles()).toEqual(['Не удалось сохранить']);
  inGym.close();

  network.online = true;
  const outside = createLevelCheck(open);
  await outside.load();
  // This new instance is given no sets, so its submit can succeed only with those kept from the
  // failed one.
  await outside.submit();
  expect(titles()).toEqual(['Уровень подтверждён']);
  expect(outside.get().isStale).toBe(false);
});
