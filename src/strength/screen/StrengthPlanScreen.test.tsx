/*
 * Runs the strength plan screen in a test router against an in-memory service, with fake timers, a
 * switchable network and a movable clock. A test presses and types as a member would, then checks
 * the screen, the alerts, the plan store or what the service has recorded. Faults set on the
 * service delay, refuse or lose a request, and unmounting and opening again stands for leaving the
 * screen and coming back. Each test begins with the trainer signed in on 9 March 2026, and time
 * moves only when a helper or the test moves it.
 */
import { router, Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { refreshPlanSnapshotAnew } from '@/lib/planStore/planRefresh';
import { getPersonalPlanMutationCapability, getPlanStoreState } from '@/lib/planStore/planStore';
import { alerts } from '@/platform/alerts';
import { setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { StrengthPlanScreen } from './StrengthPlanScreen';

/**
 * The request that the faults below delay or refuse; it has to match the method and path that the
 * screen calls.
 */
const SAVE = 'POST /strength/checkin';
const NO_CONNECTION = 'Ошибка: Нет связи с сервером. Проверь подключение к интернету.';
const OWN_PLAN = { userId: 'usr_trainer' };

let service: TestService;

// The service is started while the clock still says 8 March, and the clock moves to the 9th before
// the sign-in. Swapping these steps would give the service another first day, and the dates and
// entry counts expected below depend on it.
beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-08T08:00:00Z') });
  service = startService();
  // The trainer's work day is the world's second.
  jest.setSystemTime(Date.parse('2026-03-09T08:00:00Z'));
  setReducedMotion(true);
  setAppActive(true);
  alerts.clear();
  await signOut();
  await signIn(service, 'trainer');
});

/**
 * Advances the fake timers inside act, so that answers arrive and React draws them before the next
 * check. The default of 2 seconds is shorter than the 5-second delays used below, which is how a
 * test gets to act while a save is pending.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
/**
 * Fields of different sets share a label, so the zero-based position picks the set: 2 is the
 * third.
 */
const type = (label: string, text: string, at = 0) =>
  fireEvent.changeText(screen.getAllByLabelText(label)[at]!, text);
/**
 * Asks the service directly, not through the screen, so it shows what has really arrived there.
 */
const journal = async () =>
  (await service.call('trainer', 'GET /strength/checkins?user_id=usr_trainer&limit=50')).body.items;

/**
 * The lookup throws unless exactly one element has that role and name, so a press also checks that
 * the control is there.
 */
async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

/**
 * Only the plan screen is real here. Other paths draw nothing, which lets a test tell by the
 * pathname where the screen has led.
 */
async function open() {
  const app = renderRouter(
    { _layout: () => <Stack />, 'plan/strength': StrengthPlanScreen, '[...elsewhere]': () => null },
    { initialUrl: '/plan/strength' },
  );
  await pass();
  return app;
}

// The save is held for 5 seconds and the press lets 2 of them pass, so the comment is typed while
// the answer is still due. Sets of 5, 5 and 4 against a plan of three times 5 make 14 of 15, a
// partial result.
test('a comment typed while the sets are being saved stays unsaved, and a second save makes one entry', async () => {
  await open();
  await press('Начать тренировку →');
  type('Повторы', '4', 2);
  await press('Тренировался', 'radio');
  service.fault(SAVE, { delayMs: 5000 });
  await press('Сохранить результат');
  type('Комментарий для системы', 'Болело плечо');
  await pass(6000);
  expect(takeAlerts()).toEqual(['Результат сохранён: Тренировка сохранена и доступна в истории.']);
  expect(screen.getByText('Частично выполнено')).toBeOnTheScreen();
  expect(screen.getByText('Факт: 14 из 15 повторов')).toBeOnTheScreen();

  // The late answer must not mark the new comment as saved: the button has to be there for a
  // second press. Filtering by the day then shows one entry with the comment, not two.
  await press('Сохранить результат');
  expect(screen.getByRole('button', { name: 'Сохранено' })).toBeOnTheScreen();
  const today = (await journal()).filter((entry: { day_ymd: string }) => entry.day_ymd === '2026-03-09');
  expect(today).toMatchObject([{ note: 'Болело плечо', completion_status: 'partial' }]);
  // The workout shows the same sets.
  expect(getPlanStoreState(OWN_PLAN).plan).toHaveProperty(
    'training_state.completed_meta.3.exercise_results',
    [
      expect.objectContaining({
        sets: [5, 5, 4].map((actual_reps) => expect.objectContaining({ actual_reps })),
      }),
    ],
  );
});

// The weights are not typed again after the refusal, so the second save succeeds only with what
// the form has kept. Lifting 92.5 kg then moves the next step to 95 kg, which the following week
// shows for all three sets.
test('a failed save keeps the form; the next load builds on the weight lifted, and meals stay editable', async () => {
  await open();
  await press('Начать тренировку →');
  [0, 1, 2].forEach((at) => type('Вес штанги', '92,5', at));
  await press('Тренировался', 'radio');
  service.fault(SAVE, { status: 409, body: { detail: { code: 'busy', message: 'Попробуй позже.' } } });
  await press('Сохранить результат');
  expect(takeAlerts()).toEqual(['Ошибка: Попробуй позже.']);

  await press('Сохранить результат');
  await press('Закрыть панель');
  expect(screen.getByLabelText('Следующий шаг: 95 кг общий вес × 5 повт.')).toBeOnTheScreen();
  await press('Следующая неделя');
  expect(screen.getAllByText('95 кг × 5')).toHaveLength(3);
  expect(getPersonalPlanMutationCapability(OWN_PLAN)).toMatchObject({ enabled: true });
});

// The sets of a skipped day carry the plan's figures; the history must show them as planned and
// have no line of actual ones.
test('a skipped day tells what was planned, and of no sets done', async () => {
  await open();
  await press('Начать тренировку →');
  await press('Не тренировался', 'radio');
  await press('Сохранить результат');
  await press('Закрыть панель');
  await press('Вся история', 'tab');
  await press(/× Пропуск/);
  expect(screen.getAllByText('План: 5 повт. · 100 кг')).toHaveLength(3);
  expect(screen.queryByText(/^Факт:/)).toBeNull();
});

// Setting the system time moves the clock without firing timers, so the rest ends only in the 31
// seconds after the jump. The app is inactive until then; becoming active is what selects 10 March
// and takes away the rest of the day before.
test('a rest runs on behind a locked screen, and goes with the day; midnight selects the new day', async () => {
  await open();
  await press('Начать тренировку →');
  await press('Таймер подхода 1');
  act(() => setAppActive(false));
  jest.setSystemTime(Date.now() + 24 * 3600_000);
  await pass(31_000);
  expect(screen.getByText('Отдых завершён')).toBeOnTheScreen();

  act(() => setAppActive(true));
  await pass();
  expect(screen.getByText('ВТ · 10.03')).toBeOnTheScreen();
  expect(screen.queryByText('Отдых завершён')).toBeNull();
});

// The first save is stopped by the form's own check and the second is lost on its way. The third
// sends the same 12 repetitions without typing, so both failures must leave the form as it was.
test('another exercise rebuilds both weeks and leaves the meals; a goal switched off leads to the set-up', async () => {
  const app = await open();
  await press('Изменить');
  await press('Подтягивания', 'radio');
  type('Целевые повторы', '');
  await press('Сохранить силовую цель');
  expect(takeAlerts()).toEqual(['Силовая цель: Укажи цель по повторам.']);
  type('Целевые повторы', '12');
  service.fault('PUT /strength/goal/me', { lose: 'request' });
  await press('Сохранить силовую цель');
  expect(takeAlerts()).toEqual([NO_CONNECTION]);
  await press('Сохранить силовую цель');
  expect(screen.getByLabelText('Сейчас: свой вес × 5 повт.')).toBeOnTheScreen();
  expect(JSON.stringify(getPlanStoreState(OWN_PLAN).plan)).toContain('"exercise_title":"Подтягивания"');
  expect(getPersonalPlanMutationCapability(OWN_PLAN)).toMatchObject({ enabled: true });

  await press('Начать тренировку →');
  // The field comes filled in. Once cleared it has to stay empty, and not fall back to the known
  // weight while the member is typing another.
  const ownWeight = screen.getByLabelText('Свой вес, кг');
  expect(ownWeight).toHaveDisplayValue(/^\d/);
  type('Свой вес, кг', '');
  expect(ownWeight).toHaveDisplayValue('');
  await press('Закрыть панель');

  // Switching the form off changes the label of its save button, so the next press looks for the
  // new name.
  await press('Изменить');
  await press('Вкл');
  await press('Отключить силовую цель');
  expect(app.getPathname()).toBe('/strength-setup');
  expect(JSON.stringify(getPlanStoreState(OWN_PLAN).plan)).not.toContain('"exercise_title":"Подтягивания"');
});

// A day with a result keeps the exercise it was recorded with, even after the goal moves to the
// squat. The heading must therefore follow the goal and not the selected day.
test('the goal that follows a trained day is called by its own name beside its level', async () => {
  await open();
  await press('Начать тренировку →');
  await press('Тренировался', 'radio');
  await press('Сохранить результат');
  await press('Закрыть панель');
  await press('Изменить');
  await press('Присед со штангой', 'radio');
  type('Вес штанги сейчас, кг', '90');
  await press('Сохранить силовую цель');
  expect(screen.getByLabelText('Сейчас: 90 кг общий вес × 5 повт.')).toBeOnTheScreen();
  expect(screen.getByRole('heading', { name: 'Присед со штангой' })).toBeOnTheScreen();
});

// The history request is lost up to nine times, so the list cannot be fetched again after the
// save. The seven entries seen offline are the six that the service began with and the one just
// saved.
test('without a connection a day that was trained opens with its result, and the history can be read', async () => {
  const app = await open();
  await press('Начать тренировку →');
  await press('Тренировался', 'radio');
  service.fault('GET /strength/checkins', { lose: 'request', times: 9 });
  await press('Сохранить результат');
  app.unmount();
  alerts.clear();

  network.online = false;
  await open();
  await press('Посмотреть тренировку →');
  expect(screen.getByRole('button', { name: 'Сохранено' })).toBeOnTheScreen();
  await press('Закрыть панель');
  await press('Вся история', 'tab');
  expect(screen.getAllByText('✓ Тренировался')).toHaveLength(7);
  expect(screen.getByRole('button', { name: 'Повторить загрузку' })).toBeOnTheScreen();
});

/**
 * Goes offline only after the screen has loaded, so there is a plan to train by. It leaves the
 * network off and a result of 14 repetitions unsent; the caller has to switch the network on
 * again.
 */
async function trainOffline() {
  const app = await open();
  network.online = false;
  await press('Начать тренировку →');
  type('Повторы', '4', 2);
  await press('Тренировался', 'radio');
  await press('Сохранить результат');
  expect(takeAlerts()).toEqual([NO_CONNECTION]);
  return app;
}

// Nothing is submitted here, so the values found on return can only come from a kept draft.
test('a form that is half filled outlasts a look at another screen', async () => {
  const app = await open();
  await press('Начать тренировку →');
  type('Повторы', '4', 2);
  type('Комментарий для системы', 'Тяж');
  await pass();
  app.unmount();
  await open();
  await press('Начать тренировку →');
  expect(screen.getByDisplayValue('Тяж')).toBeOnTheScreen();
  expect(screen.getByDisplayValue('4')).toBeOnTheScreen();
});

// The comment is typed after the failed save, and must go out together with the sets of that save.
test('a result saved without a connection fills its form again, with what was added, until it has arrived', async () => {
  const app = await trainOffline();
  type('Комментарий для системы', 'В подвале');
  await pass();
  app.unmount();

  network.online = true;
  const again = await open();
  expect(screen.getByText('09.03 · ждёт на телефоне')).toBeOnTheScreen();
  // Still the six entries from the start: coming back online has not sent the result by itself.
  expect(await journal()).toHaveLength(6);
  await press('Начать тренировку →');
  expect(screen.getByText('Факт: 14 из 15 повторов')).toBeOnTheScreen();
  await press('Сохранить результат');
  expect((await journal())[0]).toMatchObject({ note: 'В подвале', actual_total_reps: 14 });
  expect(screen.queryByText(/не отправлен/i)).toBeNull();
  // Opened once more to make sure that the notice is gone for good, and not just hidden until the
  // next visit.
  again.unmount();
  await open();
  expect(screen.queryByText(/не отправлен/i)).toBeNull();
});

// By 19 March the week of the 9th is over, so no calendar day leads to the form; the result must
// be sent from its notice.
test('an unsent result can still be sent when its week has left the calendar', async () => {
  (await trainOffline()).unmount();
  network.online = true;
  jest.setSystemTime(Date.parse('2026-03-19T08:00:00Z'));
  await open();
  await press('Отправить');
  expect(await journal()).toContainEqual(
    expect.objectContaining({ day_ymd: '2026-03-09', actual_total_reps: 14 }),
  );
  expect(screen.queryByText(/не отправлен/)).toBeNull();
});

// The push leaves the strength screen mounted beneath, so going back shows the same screen and not
// a fresh one. The sets are logged straight with the service, which is why the plan has to be
// refreshed by hand before the return.
test('sets that were logged in the workout meanwhile stand in the calendar on return', async () => {
  await open();
  act(() => router.push('/plan'));
  const set = { set_number: 1, actual_reps: 5, weight_kg: 102.5, actual_duration_seconds: null };
  const bench = { exercise_id: 'bench_barbell', exercise_name: 'Жим', measurement_type: 'repetitions' };
  await service.call('trainer', 'POST /training/complete', {
    user_id: 'usr_trainer',
    ymd: '2026-03-09',
    week_index: 0,
    day_index: 0,
    source: 'planned',
    exercise_results: [
      { ...bench, exercise_index: 0, planned_sets: 3, planned_reps: '5', target_rir: '', sets: [set] },
    ],
  });
  await refreshPlanSnapshotAnew(OWN_PLAN);
  act(() => router.back());
  await pass();
  expect(screen.getByText('✓ Тренировался')).toBeOnTheScreen();
});

// The trainer's save is still pending when the ward signs in, and its answer falls within the 6
// seconds that follow. It must raise no alert and leave nothing on the ward's screen.
test("the next member sees nothing of the last one's form, history or late answer", async () => {
  await open();
  await press('Начать тренировку →');
  await press('Тренировался', 'radio');
  service.fault(SAVE, { delayMs: 5000 });
  await press('Сохранить результат');
  await service.call('ward', 'PUT /strength/goal/me', {
    enabled: true,
    exercise_id: 'pullup',
    knows_current_level: true,
    current_weight_kg: null,
    current_extra_weight_kg: null,
    current_reps: 5,
    goal_weight_kg: null,
    goal_extra_weight_kg: null,
    goal_reps: 12,
    updated_at: new Date().toISOString(),
  });
  // Both steps share one act, so the screen passes from one member to the other while the save is
  // under way.
  await act(async () => {
    await signOut();
    await signIn(service, 'ward');
  });
  await pass(6000);
  expect(takeAlerts()).toEqual([]);
  expect(screen.queryByText(/Результат тренировки|не отправлен/)).toBeNull();
  await press('Вся история', 'tab');
  expect(screen.getByText('Сохранённых тренировок пока нет.')).toBeOnTheScreen();
});

// The screen opens offline with no goal loaded before. That must give an error with a retry, while
// the path stays on the plan and does not move to the set-up.
test('a goal that could not be read is not taken for none', async () => {
  network.online = false;
  const app = await open();
  expect(screen.getByText('Не удалось загрузить силовую цель.')).toBeOnTheScreen();
  network.online = true;
  await press('Повторить');
  expect(app.getPathname()).toBe('/plan/strength');
  expect(screen.getByRole('button', { name: 'Начать тренировку →' })).toBeOnTheScreen();
});

// The first visit loads the goal and the plan while online, so the offline visits have something
// to show.
test('a goal edit that never arrived leaves the calendar in reach offline, and outlasts a retry', async () => {
  (await open()).unmount();
  network.online = false;
  const app = await open();
  await press('Изменить');
  type('Целевые повторы', '12');
  await press('Сохранить силовую цель');
  expect(takeAlerts()).toEqual([NO_CONNECTION]);
  await press(/Не удалось обновить данные/);
  expect(screen.getByLabelText('Целевые повторы')).toHaveDisplayValue('12');
  app.unmount();
  await open();
  // The footer offers training only while no goal form is open, so finding this button shows that
  // the unsent edit has not reopened the editor.
  expect(screen.getByRole('button', { name: 'Начать тренировку →' })).toBeOnTheScreen();
});

// The other phone's change comes after the editor was opened, so the form still holds the old
// weight. Sending the whole form back would overwrite the 150.
test('an edit of the repetitions leaves the weight that another phone has set since', async () => {
  await open();
  await press('Изменить');
  const { goal } = (await service.call('trainer', 'GET /strength/goal/me')).body;
  await service.call('trainer', 'PUT /strength/goal/me', { ...goal, goal_weight_kg: 150 });
  type('Целевые повторы', '7');
  await press('Сохранить силовую цель');
  const saved = (await service.call('trainer', 'GET /strength/goal/me')).body.goal;
  expect(saved).toMatchObject({ goal_weight_kg: 150, goal_reps: 7 });
});

// The empty request list shows that the refusal comes from the form's check, before anything is
// sent.
test.each(['0', '-5'])('a goal of %s repetitions is refused in the editor as in the set-up', async (reps) => {
  await open();
  await press('Изменить');
  type('Целевые повторы', reps);
  await press('Сохранить силовую цель');
  expect(takeAlerts()).toEqual(['Силовая цель: Укажи цель: вес и повторы.']);
  expect(service.requests('PUT /strength/goal/me')).toEqual([]);
});

// Only the answers to the first three reads are altered; the goal kept by the service stays as it
// was. The launch must send an enabled goal and leave the editor open, as its save button shows.
test('a switched-off goal that the service leaves on this screen is started again', async () => {
  const answer = (await service.call('trainer', 'GET /strength/goal/me')).body;
  const body = { ...answer, goal: { ...answer.goal, enabled: false } };
  service.fault('GET /strength/goal/me', { status: 200, body, times: 3 });
  await open();
  await press('ЗАПУСК');
  expect(service.requests('PUT /strength/goal/me')).toMatchObject([{ body: { enabled: true } }]);
  expect(screen.queryByText('Силовая цель выключена')).toBeNull();
  expect(screen.getByRole('button', { name: 'Сохранить силовую цель' })).toBeOnTheScreen();
});
