/*
 * Exercises the evening room through its visible labels, with the real day review store talking to
 * a test service. openRoom fixes the clock, starts the service, signs in and renders; the tests
 * then press controls by accessible name and check both the screen and the requests that were
 * sent. The clock is fake, so time moves only when a helper advances it, and each press is
 * followed by such a step.
 */
import { Tabs } from 'expo-router/js-tabs';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { AppText } from '@/ui/AppText';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { EveningAnswers } from '../answers/EveningAnswers';
import { createDayReview } from '../createDayReview';
import { MacroRail } from '../labels/MacroRail';
import { useDayReview } from '../useDayReview';
import { EveningRoom } from './EveningRoom';

/**
 * The async form also lets promises settle between timers, so replies and the renders they cause
 * land within act.
 */
const pass = () => act(() => jest.advanceTimersByTimeAsync(1000));

/**
 * Waits after the press, so a test can query the result at once without a waiting query of its
 * own.
 */
async function press(name: string | RegExp, role: 'button' | 'radio' = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

/** The room over the real store, on an evening at nine. */
async function openRoom(prepare?: (service: TestService) => Promise<unknown>) {
  // Set before the service and the store are created, so that both start on the same evening. The
  // string has no offset and therefore means nine o'clock local time.
  jest.useFakeTimers({ now: new Date('2025-03-12T21:00:00') });
  setReducedMotion(true);
  const service = startService();
  // Runs before sign-in and the first render, so the room's first load already finds the prepared
  // records.
  await prepare?.(service);
  await signIn(service);
  // Created outside Room, so re-renders keep using one store and its answers survive them.
  const review = createDayReview();

  function Room() {
    const { state, status, shownAnswers } = useDayReview(review);
    return (
      <EveningRoom
        {...state}
        {...status}
        ymd={state.card?.ymd ?? ''}
        openHour={state.card?.open_hour ?? null}
        answers={shownAnswers}
        archiveCount={state.archive.items.length}
        showHypothesis={status.asksOwnVersion}
        onRefreshReview={review.refreshStoredReview}
        onFeedback={review.submitFeedback}
        onOpen={review.openPanel}
        onClose={review.closePanel}
        onRefresh={review.refresh}
        answersContent={
          <EveningAnswers
            answers={state.answers}
            saved={status.savedAnswers}
            submitted={status.submitted}
            submitting={state.submitting}
            psychologyVariant={status.asksOwnVersion}
            suggestedTargetSteps={status.suggestedTargetSteps}
            onChange={review.change}
            onNumber={review.setNumberAnswer}
            onSubmit={review.submit}
            onHypothesis={review.pickHypothesis}
          />
        }
        factsContent={<MacroRail name="protein" value={12.5} />}
        historyContent={<AppText>Архив</AppText>}
        feedbackContent={null}
      />
    );
  }
  renderRouter({ _layout: () => <Tabs />, index: Room });
  await pass();
  return service;
}

const answer = (scale: string, mark: number) => press(`${scale}: ${mark} из 5`, 'radio');

test('six answers in three steps, also with the panel closed in between, lead to the reading', async () => {
  const service = await openRoom();
  // The pattern is anchored to the start of the card's label, which joins the title, the status
  // and the action.
  await press(/^Вечерние ответы\. 0 из 6/);
  await press('Работа и логистика', 'radio');
  await answer('Сон', 2);
  // Sleep alone does not complete the first step; after mood is answered the next press goes
  // through.
  expect(screen.getByRole('button', { name: 'Далее' })).toBeDisabled();
  await answer('Настроение', 4);
  await press('Далее');
  await answer('Энергия', 3);
  // Closes the panel halfway through the second step, with energy answered and hunger still open.
  await press('Закрыть панель');

  // Sleep, mood and energy make three; the chosen hypothesis is not counted.
  await press(/^Вечерние ответы\. 3 из 6 готовы\. Продолжить/);
  // Reopening begins at step one again but keeps the answers, so "Далее" can be pressed straight
  // away.
  expect(screen.getByText(/^ШАГ 1 ИЗ 3 · 3\/6/)).toBeOnTheScreen();
  await press('Далее');
  await answer('Голод', 5);
  await press('Далее');
  await answer('Питание отмечено', 4);
  await answer('Контроль дня', 4);
  await press(/^Добавить шаги/);
  // Typed with a space between the digits and expected in the request as the number 8200.
  fireEvent.changeText(screen.getByLabelText('Шаги за день'), '8 200');
  await press(/^Цель дня: \d+ шагов/);
  fireEvent.changeText(screen.getByLabelText('Комментарий к дню'), 'Дорога');
  await press('Сохранить и открыть разбор');

  const [sent] = service.requests('POST /day-reviews/today');
  // The target is matched by type only, because the test accepts whatever number the button
  // suggests.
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
  // This label belongs to a scale row of the summary, so finding it shows that the reading has
  // replaced the invitation.
  expect(screen.getByLabelText('Голод: 5 из 5')).toBeOnTheScreen();
  await press('Почему такой вывод');
  expect(screen.getByText('Твоя версия: Работа и логистика')).toBeOnTheScreen();
  await press('Закрыть панель');
  await press(/^Вечерние ответы\. Сохранены/);
  expect(screen.getByText('Шаги: 8200')).toBeOnTheScreen();
});

test('a reading that new facts have overtaken is hidden until it is rebuilt, and can be rated then', async () => {
  // Dinner is confirmed and the evening set up first; the cake logged to that dinner afterwards is
  // what makes the reading out of date.
  const service = await openRoom(async ({ control, call }) => {
    await control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'dinner' });
    await control('POST /__control/evening', { email: 'solo' });
    await call('solo', 'POST /nutrition/log/item', {
      ...{ user_id: 'usr_solo', ymd: '2025-03-12', list_scope: 'plan_day', meal_slot: 'dinner' },
      ...{ food_id: 'honey_cake', name: 'Торт', grams: 120, source: 'search' },
    });
  });
  expect(screen.getByText('изменилось отмеченное питание')).toBeOnTheScreen();
  // The rating must be absent here, since it would apply to a conclusion the member cannot see.
  expect(screen.queryByText('Похоже на твой день?')).toBeNull();

  await press('Пересобрать карту');
  await press('Нет', 'radio');
  expect(screen.getByRole('radio', { name: 'Нет' })).toBeChecked();
  // Comparing the whole list also proves that one press sent exactly one request.
  expect(service.requests('POST /day-reviews/today/feedback').map(({ body }) => body)).toEqual([
    { accuracy: 'miss', request_id: expect.any(String) },
  ]);
});

test('a phone that is unlocked in the morning shows the new day, without the answers of the night', async () => {
  await openRoom();
  await press(/^Вечерние ответы/);
  await answer('Сон', 2);
  act(() => setAppActive(false));
  // Moves the clock without running timers, as if the phone had slept through the night; the app
  // is inactive meanwhile and meets the new date on becoming active.
  jest.setSystemTime(new Date('2025-03-13T08:00:00'));
  act(() => setAppActive(true));
  await pass();
  expect(screen.getByRole('button', { name: /^Вечерние ответы\. После ужина или с 20:00/ })).toBeDisabled();
  expect(screen.getByText(/^13\.03\.2025/)).toBeOnTheScreen();
  // The sleep mark given at night must not count towards the new day.
  expect(screen.getByText('0/6')).toBeOnTheScreen();
});
