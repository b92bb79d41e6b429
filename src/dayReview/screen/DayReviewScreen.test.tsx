/*
 * Runs the whole screen against a test service, with a fake clock and replaceable network, app
 * state and motion settings. Each test opens the screen through `openScreen`, acts by the names a
 * screen reader would find, and checks both what is shown and what was sent. Time stands still
 * unless a test moves it, so the helpers advance it after every press.
 */
import { Tabs } from 'expo-router/js-tabs';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { RefreshControl } from 'react-native';
import { setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { takeAlerts } from '@testing/alerts';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { DayReviewScreen } from './DayReviewScreen';

/**
 * Moves the fake clock by a second. The async variant also lets promises settle between timers,
 * and `act` applies the state updates before the next check reads the screen.
 */
const pass = () => act(() => jest.advanceTimersByTimeAsync(1000));

/**
 * `getByRole` throws unless exactly one element matches, so each press also checks that its target
 * is there. A string has to match the whole name; the patterns are for names that go on after the
 * part of interest.
 */
async function press(name: string | RegExp, role: 'button' | 'radio' = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

/** On an evening at nine. */
async function openScreen(prepare?: (service: TestService) => Promise<unknown>) {
  // Without a zone the time is read as local, so it is nine in the evening on any machine. That is
  // past the 20:00 at which the answers open. The clock is set first, so that everything after it
  // lives on the same day.
  jest.useFakeTimers({ now: new Date('2025-03-12T21:00:00') });
  setReducedMotion(true);
  const service = startService();
  await signIn(service);
  // Runs after the sign-in and before the first render, so the first load already meets what a
  // test has prepared.
  await prepare?.(service);
  renderRouter({ _layout: () => <Tabs />, index: DayReviewScreen });
  await pass();
  return service;
}

const answer = (scale: string, mark: number) => press(`${scale}: ${mark} из 5`, 'radio');

test('six answers in three steps, also with the panel closed in between, lead to the reading', async () => {
  const service = await openScreen();
  await press(/^Вечерние ответы\. 0 из 6/);
  await press('Работа и логистика', 'radio');
  await answer('Сон', 2);
  // The step holds two scales, and only one is answered yet. The mood that follows is what lets
  // the test go on.
  expect(screen.getByRole('button', { name: 'Далее' })).toBeDisabled();
  await answer('Настроение', 4);
  await press('Далее');
  await answer('Энергия', 3);
  await press('Закрыть панель');

  // Sleep, mood and energy make three; the member's own version is not counted. The panel was
  // closed on the second step and opens on the first, whose answers are still there, so 'Далее'
  // can be pressed at once.
  await press(/^Вечерние ответы\. 3 из 6 готовы\. Продолжить/);
  expect(screen.getByText(/^ШАГ 1 ИЗ 3 · 3\/6/)).toBeOnTheScreen();
  await press('Далее');
  await answer('Голод', 5);
  await press('Далее');
  await answer('Питание отмечено', 4);
  await answer('Контроль дня', 4);
  await press(/^Добавить шаги/);
  fireEvent.changeText(screen.getByLabelText('Шаги за день'), '8 200');
  await press(/^Цель дня: \d+ шагов/);
  fireEvent.changeText(screen.getByLabelText('Комментарий к дню'), 'Дорога');
  await press('Сохранить и открыть разбор');

  const [sent] = service.requests('POST /day-reviews/today');
  // The spreads make one flat object. The steps were typed as '8 200' and must arrive as the
  // number 8200. The target is whatever the screen suggests, so only its type is checked.
  expect(sent?.body).toEqual({
    ...{
      sleep_1_5: 2,
      mood_1_5: 4,
      energy_1_5: 3,
      hunger_1_5: 5,
      nutrition_logged_1_5: 4,
      day_control_1_5: 4,
    },
    ...{ self_hypothesis: 'logistics', steps: 8200, target_steps: expect.any(Number), comment: 'Дорога' },
  });
  expect(screen.getByLabelText('Голод: 5 из 5')).toBeOnTheScreen();
  await press('Почему такой вывод');
  expect(screen.getByText('Твоя версия: Работа и логистика')).toBeOnTheScreen();
  await press('Закрыть панель');
  await press(/^Вечерние ответы\. Сохранены/);
  expect(screen.getByText('Шаги: 8200')).toBeOnTheScreen();
});

test('a reading that new facts have overtaken is hidden until it is rebuilt, and can be rated then', async () => {
  const service = await openScreen(async ({ control, call }) => {
    // The order matters: the cake is logged after the evening was made, which makes it a fact that
    // the stored reading has not seen.
    await control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'dinner' });
    await control('POST /__control/evening', { email: 'solo' });
    await call('solo', 'POST /nutrition/log/item', {
      ...{ user_id: 'usr_solo', ymd: '2025-03-12', list_scope: 'plan_day', meal_slot: 'dinner' },
      ...{ food_id: 'honey_cake', name: 'Торт', grams: 120, source: 'search' },
    });
  });
  expect(screen.getByText('изменилось отмеченное питание')).toBeOnTheScreen();
  expect(screen.queryByText('Похоже на твой день?')).toBeNull();

  await press('Пересобрать карту');
  await press('Нет', 'radio');
  expect(screen.getByRole('radio', { name: 'Нет' })).toBeChecked();
  // Comparing the whole list also proves that a single rating was sent. The answer 'Нет' travels
  // as 'miss', and the id differs with each run.
  expect(service.requests('POST /day-reviews/today/feedback').map(({ body }) => body)).toEqual([
    { accuracy: 'miss', request_id: expect.any(String) },
  ]);
});

test('a phone that is unlocked in the morning shows the new day, without the answers of the night', async () => {
  await openScreen();
  await press(/^Вечерние ответы/);
  await answer('Сон', 2);
  act(() => setAppActive(false));
  // The date changes while the app is in the background, and `setSystemTime` fires no timers, so
  // it is the return to the app that has to notice the new day. At eight the answers are locked
  // again, and the mark given to sleep must not count.
  jest.setSystemTime(new Date('2025-03-13T08:00:00'));
  act(() => setAppActive(true));
  await pass();
  expect(screen.getByRole('button', { name: /^Вечерние ответы\. После ужина или с 20:00/ })).toBeDisabled();
  expect(screen.getByText(/^13\.03\.2025/)).toBeOnTheScreen();
  expect(screen.getByText('0/6')).toBeOnTheScreen();
});

test('an evening that could not be loaded is neither open nor locked, and comes with the second try', async () => {
  // Prepared after the sign-in, so signing in still works and the first load of the screen is what
  // fails.
  await openScreen(async () => void (network.online = false));
  expect(takeAlerts()).toEqual([expect.stringMatching(/^Карта дня: /)]);
  expect(screen.queryByText('Дай дню сложиться')).toBeNull();
  network.online = true;
  await press('Повторить');
  expect(screen.getByRole('button', { name: /^Вечерние ответы\. 0 из 6/ })).toBeEnabled();
});

test('the next member finds an empty form, an archive of their own and nothing left open, also after a late answer', async () => {
  const service = await openScreen();
  await press(/^Вечерние ответы/);
  await answer('Сон', 2);
  await press('Закрыть панель');
  await press(/^Что повторяется/);
  await press('Показать объяснение вывода');
  await press('Закрыть панель');
  // Holds back the answer to the first member's request. Waiting for `arrived` makes sure that the
  // request was under way before the sign-out.
  const archive = service.hold('GET /day-reviews/archive');
  fireEvent(screen.UNSAFE_getByType(RefreshControl), 'refresh');
  await act(() => archive.arrived);

  await act(async () => {
    await signOut();
    // Three evenings are enough for an established archive, and they give the count of 3 that is
    // looked for below.
    for (const ymd of ['2025-03-09', '2025-03-10', '2025-03-11']) {
      await service.control('POST /__control/evening', { email: 'family', ymd });
    }
    await signIn(service, 'family');
  });
  await pass();
  // Let go only after the second member's own data had time to load: a late answer that was still
  // accepted would now replace their archive.
  archive.release();
  await pass();
  expect(screen.getByRole('button', { name: /^Вечерние ответы\. 0 из 6/ })).toBeEnabled();
  expect(screen.getByText(/^Сохранённых дней: 3 /)).toBeOnTheScreen();
  await press(/^Что повторяется/);
  // The button says 'Показать', not 'Скрыть': the explanation opened by the first member is folded
  // again.
  expect(screen.getByRole('button', { name: 'Показать объяснение вывода' })).toBeOnTheScreen();
});
