/*
 * Drives the review section against a test service and checks both the screen and the commands
 * sent. Each test signs in and opens the form through open, fills it with publish, and reads the
 * request bodies back through sent. The fake clock stands still between steps, so each helper that
 * starts requests also lets time pass.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import type { TrainerReviewCommand } from '@/coaching/clients/createTrainerReviewClient';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { NativeTrainerReviews } from './NativeTrainerReviews';

const SAVE = 'POST /coaching/trainer-reviews';
const NAME = 'Публичное имя или псевдоним';

let service: TestService;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
});

/**
 * The async variant lets promises settle between timers; without it a request would still be open
 * when the test looks at the screen.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

async function open(trainer: string) {
  const { user_id: owner } = await signIn(service, 'ward');
  render(<NativeTrainerReviews owner={owner} trainer={trainer} />);
  await pass();
  await press('Оставить или изменить отзыв');
}

async function publish(name: string) {
  await press('4 из 5 звёзд', 'radio');
  fireEvent.changeText(screen.getByLabelText(NAME), name);
  await press('Опубликовать отзыв');
}

/**
 * Bodies in the order of the attempts, those refused or left without an answer included.
 */
const sent = () => service.attempts(SAVE).map(({ body }) => body as TrainerReviewCommand);

test("a review that waits for its answer goes out unchanged, also from another trainer's page", async () => {
  await open('usr_trainer');
  // With the answer lost the command stays pending, which the second half of the test needs.
  service.fault(SAVE, { lose: 'answer' });
  await publish('Аня');
  screen.unmount();

  await open('usr_trainer2');
  expect(screen.getByLabelText(NAME)).toHaveDisplayValue('');
  await press('Проверить публикацию');
  // Compares whole bodies, request_id and trainer_id included, so a command newly made for the
  // second trainer would fail here.
  expect(sent()[1]).toEqual(sent()[0]);
  expect(screen.getByText(/^Публиковать и менять отзыв можно/)).toBeOnTheScreen();
});

test('a rude name is refused with the reason, and can be put right; a shown review can be hidden', async () => {
  await open('usr_trainer');
  await publish('Дурак');
  expect(screen.getByText('Уберите ненормативную лексику из имени или отзыва.')).toBeOnTheScreen();
  fireEvent.changeText(screen.getByLabelText(NAME), 'Аня');
  await press('Опубликовать отзыв');
  expect(screen.getByText('Отзывов: 4')).toBeOnTheScreen();
  await press('Скрыть мой отзыв');
  expect(screen.getByText('Отзыв скрыт из общего списка.')).toBeOnTheScreen();
  expect(screen.getByText('Отзывов: 3')).toBeOnTheScreen();
  // In order: refused, published, hidden. The first two start from revision 0 because no review
  // exists yet; the third builds on the published one.
  expect(sent().map(({ base_revision }) => base_revision > 0)).toEqual([false, false, true]);
});
