import { router, Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { workoutsOf } from '@service/world/coaching/workouts';
import { CoachingActivity } from './CoachingActivity';

const SAVE = 'POST /coaching/workspace/command';
const TODAY = '2026-03-11';

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  setAppActive(true);
  await signOut();
});

const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

async function open(who: string) {
  const { user_id: userId } = await signIn(service, who);
  const Day = () => <CoachingActivity userId={userId} day={TODAY} fallback={() => <Text>План дня</Text>} />;
  renderRouter({ _layout: () => <Stack />, index: Day, '[...elsewhere]': () => null }, { initialUrl: '/' });
  await pass();
}

async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

const mark = (set: number) => press(`Подход ${set} выполнен`, 'checkbox');
const marked = () => screen.getAllByRole('checkbox', { checked: true }).length;

async function lockAndUnlock() {
  act(() => setAppActive(false));
  await pass();
  expect(screen.queryByRole('checkbox')).toBeNull();
  act(() => setAppActive(true));
  await pass();
}

const sentSets = () => service.requests(SAVE).map(({ body }) => (body as { sets: unknown[] }).sets.length);

test('a phone locked between two sets loses no marks, also where the workout has to wait for a connection', async () => {
  await open('ward');
  await mark(1);
  fireEvent.changeText(screen.getByLabelText('Кг подход 1'), '41,');
  await lockAndUnlock();
  expect(marked()).toBe(1);
  network.online = false;
  await mark(2);
  await lockAndUnlock();
  expect(marked).toThrow();
  // Nor does the plan's workout take its place.
  expect(screen.queryByText('План дня')).toBeNull();
  network.online = true;
  await lockAndUnlock();
  expect(marked()).toBe(2);
  expect(screen.getByLabelText('Кг подход 1')).toHaveDisplayValue('41');
});

test('a report that waited goes first, and what was marked since is neither lost nor called saved', async () => {
  await open('ward');
  await mark(1);
  network.online = false;
  await press('Сохранить выполнение');
  expect(screen.getByText(/Нет связи/)).toBeOnTheScreen();
  await mark(2);
  network.online = true;
  await press('Сохранить выполнение');
  expect(screen.getByText(/Новые отметки ещё не отправлены/)).toBeOnTheScreen();
  expect(marked()).toBe(2);
  await press('Сохранить выполнение');
  expect(screen.getByText('Отчёт сохранён.')).toBeOnTheScreen();
  expect(screen.getByText('Частично выполнена · 2/12 подходов')).toBeOnTheScreen();
  expect(sentSets()).toEqual([1, 2]);
});

test('what was typed for the sets to come is still there after a save in between', async () => {
  await open('ward');
  fireEvent.changeText(screen.getByLabelText('Кг подход 2'), '42,5');
  await mark(1);
  await press('Сохранить выполнение');
  expect(screen.getByText('Отчёт сохранён.')).toBeOnTheScreen();
  await mark(2);
  await press('Сохранить выполнение');
  expect(service.requests(SAVE).at(-1)?.body).toMatchObject({ sets: [{}, { load_kg: 42.5 }] });
});

test('a report whose answer finds the phone locked is there when it is unlocked, and gives way to a later one', async () => {
  await open('ward');
  await mark(1);
  const sending = service.hold(SAVE);
  await press('Сохранить выполнение');
  act(() => setAppActive(false));
  const reading = service.hold('GET /coaching/workspace/detail');
  act(() => setAppActive(true));
  await act(() => reading.arrived);
  sending.release();
  await pass();
  reading.release();
  await pass();
  expect(screen.getByText('Частично выполнена · 1/12 подходов')).toBeOnTheScreen();
  expect(screen.queryByText(/неподтверждённый/)).toBeNull();

  await service.call('ward', SAVE, await otherReport({}));
  await lockAndUnlock();
  expect(screen.getByText('Пропущена · 0/12 подходов')).toBeOnTheScreen();
});

/** As it would be written without this app: the one on the member's other phone, or from before a restart. */
async function otherReport(changes: object) {
  const { body } = await service.call('ward', `GET /coaching/workspace/detail?ward_id=usr_ward&day=${TODAY}`);
  const { workout_id, revision: workout_revision, report } = body.workouts[0];
  return {
    kind: 'report',
    request_id: '0b6f2c1e-6f0c-4f3a-9a64-3f9a0c0e7a11',
    ward_id: 'usr_ward',
    base_revision: report?.revision ?? 0,
    workout_id,
    workout_revision,
    status: 'skipped',
    sets: [],
    note: '',
    ...changes,
  };
}

test('a report that was overtaken leaves its marks, and the next one fits the newer state', async () => {
  await open('ward');
  await mark(1);
  await service.call('ward', SAVE, await otherReport({}));
  await press('Сохранить выполнение');
  expect(screen.getByText(/Данные изменились/)).toBeOnTheScreen();
  expect(screen.getByText('Пропущена · 1/12 подходов')).toBeOnTheScreen();
  await press('Сохранить выполнение');
  expect(screen.getByText('Отчёт сохранён.')).toBeOnTheScreen();
});

test('a report of a workout that was moved to another day says where its marks are', async () => {
  await open('ward');
  await mark(1);
  const workout = [...workoutsOf(service.member('ward')).values()].find(({ day }) => day === TODAY)!;
  Object.assign(workout, { day: '2026-03-12', revision: workout.revision + 1 });
  await press('Сохранить выполнение');
  expect(screen.getByText(/перенесли на другой день/)).toBeOnTheScreen();
});

test('a report refused after a restart gives back what was entered', async () => {
  const set = { reps: 99_999, seconds: null, load_kg: 40, rir: null, rest_seconds: 90 };
  const sets = [{ exercise_index: 0, set_index: 1, ...set }];
  const report = await otherReport({ status: 'partial', sets, note: 'Тяжело' });
  disk.entries.set('coaching.report.pending.v1.usr_ward', JSON.stringify(report));
  await open('ward');
  expect(marked).toThrow();
  service.fault(SAVE, { status: 422, code: 'coaching_report_invalid' });
  await press('Подтвердить отчёт');
  expect(screen.queryByText(/неподтверждённый/)).toBeNull();
  expect(screen.getByText(/Не удалось подтвердить результат/)).toBeOnTheScreen();
  expect(marked()).toBe(1);
  expect(screen.getByLabelText('Повторы подход 2')).toHaveDisplayValue('99999');
  fireEvent.changeText(screen.getByLabelText('Повторы подход 2'), '9');
  await press('Сохранить выполнение');
  expect(screen.getByText('Отчёт сохранён.')).toBeOnTheScreen();
  expect(screen.queryByText(/Не удалось подтвердить/)).toBeNull();
});

test('a ward whose trainer was suspended has the workout of their own plan', async () => {
  await service.control('POST /__control/coaching/trainer', { status: 'suspended' });
  workoutsOf(service.member('ward')).clear();
  await open('ward');
  expect(screen.getByText('План дня')).toBeOnTheScreen();
});

test("a member whom nobody coaches has the plan's workout, whatever becomes of the request", async () => {
  service.fault('GET /coaching', { status: 503, times: 99 });
  await open('solo');
  expect(screen.getByText('План дня')).toBeOnTheScreen();
  service.clearFaults();
  act(() => router.push('/progress'));
  act(() => router.back());
  await pass();
  expect(screen.getByText('План дня')).toBeOnTheScreen();
  expect(screen.queryByText('Мои тренировки')).toBeNull();
});
