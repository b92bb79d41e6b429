import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { router, Stack } from 'expo-router';
import { RefreshControl } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { setWaterMlForDay } from '@/lib/nutrition/waterLog';
import { tones } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { NOON, settle, TODAY } from '../today.fixture';
import { TodayScreen } from './TodayScreen';

const ROUTES = [
  'profile',
  'day-review',
  'nutrition-day',
  'strength-assessment',
  'plan/index',
  'plan/auto-plan',
  'plan/ration-builder',
  'plan/strength',
];
const PLAN = 'GET /v2/plan/snapshot';

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: NOON });
  service = startService();
  await signOut();
  await signIn(service, 'solo');
});

async function open({ eveningPreview = false } = {}) {
  const app = renderRouter({
    index: () => <TodayScreen eveningPreview={eveningPreview} />,
    'plan/_layout': () => <Stack />,
    ...Object.fromEntries(ROUTES.map((route) => [route, () => null])),
  });
  // Rendering a router starts the fake clock anew.
  jest.setSystemTime(NOON);
  await act(settle);
  return app;
}

function givenDay(fields: JsonRecord) {
  service.tamper<{ week_plan: JsonRecord[] }>(PLAN, ({ week_plan }) =>
    week_plan.forEach((day) => Object.assign(day, fields)),
  );
}

function givenLog(...items: JsonRecord[]) {
  service.tamper('GET /nutrition/log/day', (log) => ({ ...log, items }));
}

async function press(text: string | RegExp) {
  fireEvent.press(screen.getByText(text));
  await act(settle);
}

test('two of four meals and half the water, on a day without training, fill the dial to 42 %', async () => {
  givenDay({ workout: { kind: 'rest' } });
  givenLog({ meal_slot: 'first_main_meal' }, { meal_slot: 'lunch', confirmed: true });
  await setWaterMlForDay(TODAY, 975);
  await open();

  expect(screen.getByRole('button', { name: /^Вода: 975 из 1950 мл/ })).toBeVisible();
  expect(screen.getByText('42%')).toBeVisible();
  expect(screen.getByText('съедено 1/4')).toBeVisible();
});

test('the eaten count goes by confirmed meals as they were logged, also beyond the plan', async () => {
  const slots = ['breakfast', 'first_main_meal', 'lunch', 'lunch ', 'snack', 'extra'];
  givenLog(...slots.map((meal_slot) => ({ meal_slot, confirmed: true })), {
    confirmation_meal_slot: 'dinner',
    confirmed: true,
  });
  await open();

  expect(screen.getByText('съедено 5/4')).toBeVisible();
  // Four meals of seven parts: the water, the evening card and the training are still to come.
  expect(screen.getByText('57%')).toBeVisible();
});

test.each([
  [2200, vmPremiumTheme.nutrient.calories],
  [2201, tones.danger],
])('%i kcal against 2000 are drawn in %s, and too much protein keeps its colour', async (kcal, color) => {
  service.tamper(PLAN, (plan) => ({
    ...plan,
    nutrition_targets: { kcal: 2000, protein: 100, fat: 70, carbs: 240 },
  }));
  givenLog({ meal_slot: 'lunch', confirmed: true, macros: { kcal, protein: 300 } });
  await open();

  expect(screen.getByText(`${kcal} / 2000 ккал`)).toBeVisible();
  expect(screen.getByText(String(kcal))).toHaveStyle({ color });
  expect(screen.getByText('300')).toHaveStyle({ color: vmPremiumTheme.nutrient.protein });
});

test('each part of the day leads to its own screen', async () => {
  service.tamper('GET /strength/goal', (answer) => ({
    ...answer,
    active_assessment: {
      assessment_id: 'check_1',
      exercise_id: 'bench_barbell',
      scheduled_ymd: '2026-03-13',
    },
  }));
  const app = await open();
  const ways: [string | RegExp, string][] = [
    ['сегодня — после ужина', '/day-review'],
    ['пора обедать', '/plan/auto-plan'],
    ['Собрать рацион вручную', '/plan/ration-builder'],
    ['Цели дня', '/nutrition-day'],
    ['Жиры', '/nutrition-day'],
    ['Тренировка', '/plan'],
    [/^Разминка/, '/plan'],
    ['Силовой блок · цель и рабочие веса', '/plan/strength'],
    ['Запланирована на завтра', '/strength-assessment'],
  ];
  for (const [text, path] of ways) {
    await press(text);
    expect([text, app.getPathname()]).toEqual([text, path]);
    act(() => router.navigate('/'));
    await act(settle);
  }
});

test('the water buttons add, take away and start over, and never go below nothing', async () => {
  await open();
  for (const [button, ml] of [
    ['+250', 250],
    ['/2150', 500],
    ['-250', 250],
    ['-250', 0],
    ['-250', 0],
    ['+250', 250],
  ] as const) {
    await press(button);
    expect(screen.getByRole('button', { name: new RegExp(`^Вода: ${ml} из`) })).toBeEnabled();
  }
  fireEvent.press(screen.getByRole('button', { name: 'Сбросить воду до 0' }));
  // Before the disk has answered.
  expect(screen.getByRole('button', { name: /^Вода: 0 из/ })).toBeDisabled();
  await act(settle);
});

test('a day without meals says so, and the builder opens at breakfast', async () => {
  givenDay({ meals: [] });
  const app = await open();

  expect(screen.getByText('Сегодняшний день пока не удалось построить.')).toBeVisible();
  expect(screen.getByText('съедено 0/1')).toBeVisible();
  await press('Собрать рацион вручную');
  expect(app.getSearchParams()).toMatchObject({ ymd: TODAY, open_slot: 'breakfast' });
});

test('a saved evening shows on its card, with the steps that it told of', async () => {
  await service.control('POST /__control/evening', { email: 'solo', steps: 12480 });
  await open();

  expect(screen.getByText('сохранена сегодня')).toBeVisible();
  expect(screen.getByText('12480 / 7 000 шагов')).toBeVisible();
});

test('the evening preview opens the card by day and is handed on', async () => {
  const app = await open({ eveningPreview: true });
  await press('Заполнить');
  expect(app.getPathnameWithParams()).toBe('/day-review?previewEvening=1');
});

test('a guest is led to the profile', async () => {
  await signOut();
  const app = await open();

  expect(screen.getByText(`Day? · ${TODAY} · Тренировочный день`)).toBeVisible();
  expect(screen.getByRole('link', { name: 'Открыть профиль для авторизации' })).toBeVisible();
  await press('Открыть профиль и войти');
  expect(app.getPathname()).toBe('/profile');
});

test('a page of some proxy in place of the first plan isn’t shown, and targets are estimates until a pull', async () => {
  service.fault(PLAN, { status: 404 });
  service.fault('GET /plan', { status: 400, body: `<html>${'Bad gateway '.repeat(200)}</html>` });
  await open();
  expect(screen.getByText('Не удалось загрузить день.')).toBeVisible();
  expect(screen.getByText(/^PLAN 400:\s*$/)).toBeVisible();
  expect(screen.getByText(/≈\d+ ккал/)).toBeVisible();

  fireEvent(screen.UNSAFE_getByType(RefreshControl), 'refresh');
  await act(settle);
  expect(screen.queryByText(/≈|Не удалось/)).toBeNull();
});
