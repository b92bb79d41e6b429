/*
 * Drives the whole day panels screen through its buttons, tabs and radios, as a member would, with
 * a test service behind it. Each test signs in, renders the screen in a router and lets fake time
 * pass after a press, so that requests and timers finish before the next check.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { eatMeals } from '@testing/planOffers';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { DayPanelsScreen } from '../DayPanelsScreen';

let service: TestService;

beforeEach(async () => {
  // The clock stands on 11 March, which makes 12.03 in a later test another day than today.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  await signOut();
});

/**
 * Timers are advanced inside act so that React applies the updates they cause before the test goes
 * on.
 */
const pass = (durationMs = 3000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
const button = (name: string | RegExp) => screen.getByRole('button', { name });

async function press(element: ReturnType<typeof button>) {
  fireEvent.press(element);
  await pass();
}

async function open(who = 'solo') {
  await signIn(service, who);
  // The catch-all route gives any navigation away from the panels an empty page to land on.
  renderRouter(
    { _layout: () => <Stack />, index: DayPanelsScreen, '[...elsewhere]': () => null },
    { initialUrl: '/' },
  );
  await pass(10_000);
}

test('a tab moves the focus, and pressed again closes the day; an eaten meal offers no change', async () => {
  // Eaten before the screen opens, so the focus starts on lunch, the first meal still open.
  await eatMeals(service, ['breakfast']);
  await open();
  expect(screen.getByRole('tab', { name: 'Обед' })).toBeSelected();
  expect(button('Подтвердить')).toBeEnabled();

  await press(screen.getByRole('tab', { name: 'Завтрак' }));
  expect(button('Съедено')).toBeDisabled();
  // An eaten meal keeps its tab, but the buttons that would change its foods are gone.
  for (const name of [/^Граммы:/, /^Заменить:/, 'Собрать блюдо'])
    expect(screen.queryByRole('button', { name })).toBeNull();

  // The second press on the focused tab closes the day, and the meal tabs disappear with it.
  await press(screen.getByRole('tab', { name: 'Завтрак' }));
  expect(screen.queryByRole('tab')).toBeNull();
});

test('another day can be changed but not eaten', async () => {
  await open();
  await press(screen.getByRole('radio', { name: /12\.03/ }));
  expect(button('Только сегодня')).toBeDisabled();
  expect(screen.getAllByRole('button', { name: /^Граммы:/ }).length).toBeGreaterThan(0);
});

test('the ways to replace a food open under it and close again; its grams are changed in a sheet', async () => {
  await open();
  // Each food has buttons of its own, so several match a name and the first is taken.
  const first = (name: RegExp) => screen.getAllByRole('button', { name })[0]!;
  await press(first(/^Заменить:/));
  expect(screen.getByText('Чем заменить?')).toBeOnTheScreen();
  expect(screen.getAllByRole('radio', { name: /ккал/ }).length).toBeGreaterThan(0);
  // The same button closes what it opened.
  await press(first(/^Заменить:/));
  expect(screen.queryByText('Чем заменить?')).toBeNull();

  await press(first(/^Граммы:/));
  fireEvent.changeText(screen.getByLabelText('Граммы'), '77');
  await press(button('Сохранить'));
  // The new weight is looked for in the name of the food's own button, so this checks the list and
  // not the sheet.
  expect(button(/, 77 г/)).toBeOnTheScreen();
});
