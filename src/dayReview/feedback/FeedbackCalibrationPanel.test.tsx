/*
 * Renders the rating panel and the voice memory panel and checks them by role, spoken name and
 * visible text. Stored feedback and the voice profile go through the real record readers, so the
 * tests feed in the service's own field names and cover the reader together with the panel. The
 * panel never stores a choice itself: after a press, the tests look at what `onPick` was given.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { readDayReviewNarrative } from '../records/dayReviewNarrative';
import { readReviewFeedback } from '../records/reviewFeedback';
import { FeedbackCalibrationPanel } from './FeedbackCalibrationPanel';
import type { FeedbackChoice } from './feedbackChoices';
import { VoiceMemoryPanel } from './VoiceMemoryPanel';

/**
 * Anchored at the start because a radio's name begins with its label and goes on with the hint, as
 * in "Попало вывод совпал".
 */
const press = (name: RegExp) => fireEvent.press(screen.getByRole('radio', { name }));
/**
 * The tone and depth radios are not rendered until this gate is open.
 */
const openDelivery = () =>
  fireEvent.press(screen.getByRole('button', { name: 'Открыть настройки тона и глубины' }));

/**
 * `value` stays empty, so whatever is marked comes from the stored feedback alone.
 */
function renderPanel(feedback?: object, submitting: FeedbackChoice | null = null) {
  const onPick = jest.fn();
  const stored = feedback ? readReviewFeedback(feedback) : null;
  const props = { value: '', feedback: stored, profile: null, onPick };
  render(<FeedbackCalibrationPanel {...props} submitting={submitting} />);
  return onPick;
}

test('a reading that fits in part is rated only with the reason', () => {
  const onPick = renderPanel();
  press(/^Частично/);
  expect(onPick).not.toHaveBeenCalled();
  press(/^Контекст/);
  expect(onPick).toHaveBeenLastCalledWith('partial', { reason_code: 'missing_context' });
  // The reasons are still open for "partial" here. Pressing "Мимо" moves them to "miss", which the
  // next reason must then be sent with.
  press(/^Мимо/);
  press(/^Тон/);
  expect(onPick).toHaveBeenLastCalledWith('miss', { reason_code: 'tone_miss' });

  // A hit needs no reason: it goes out at once, without details, and closes the reasons.
  press(/^Попало/);
  expect(onPick).toHaveBeenLastCalledWith('hit');
  expect(screen.queryByText('что не совпало?')).toBeNull();
});

// 'softer' has to come out as the choice "Мягче" and 'deeper' as "Глубже": the service's words
// differ from the values of the choices.
test('the stored rating, its reason and the way of speaking are marked and answered', () => {
  const onPick = renderPanel({
    last_value: 'miss',
    accuracy: 'miss',
    reason_code: 'data_gap',
    tone: 'softer',
    depth: 'deeper',
  });
  expect(screen.getByText('Мало данных запомнено')).toBeVisible();
  expect(screen.getByText('Карта сохранит тип промаха: не гадать.')).toBeVisible();
  expect(screen.getByText('Подача: Мягче · Глубже')).toBeVisible();
  openDelivery();
  for (const name of [/^Мимо/, /^Мало данных/, /^Мягче/, /^Глубже/]) {
    expect(screen.getByRole('radio', { name })).toBeChecked();
  }

  // With a stored miss the reasons are open from the start, so another reason can be sent without
  // pressing "Мимо" again.
  press(/^Смело/);
  expect(onPick).toHaveBeenLastCalledWith('miss', { reason_code: 'too_confident' });
});

// The stored miss keeps the reasons on screen, so the loop covers both radio groups as well as the
// gate button.
test('nothing can be pressed while a choice is on its way', () => {
  renderPanel({ accuracy: 'miss' }, 'hit');
  expect(screen.getByRole('radio', { name: /^Попало/ })).toBeBusy();
  for (const button of [...screen.getAllByRole('radio'), ...screen.getAllByRole('button')]) {
    expect(button).toBeDisabled();
  }
});

// The ids 1 and 2 are numbers on purpose of the case: the panel calls `startsWith` on ids, so the
// reader has to hand over strings.
test('of what the service has learned, the reason of a miss comes first, and two things are told', () => {
  const { voice_profile } = readDayReviewNarrative({
    voice_profile: {
      traits: [
        { id: 1, title: 'Первое' },
        { id: 2, title: 'Второе' },
        { id: 'miss_reason_tone', title: 'Тон' },
      ],
      calibration_directive: { active: false, title: 'Выключено' },
    },
  });
  render(<VoiceMemoryPanel profile={voice_profile} />);
  // The pattern would find all four titles, so the comparison also proves that "Второе" was cut
  // and that the inactive directive was not drawn.
  const titles = screen.getAllByText(/^(Первое|Второе|Тон|Выключено)$/).map(({ props }) => props.children);
  expect(titles).toEqual(['Тон', 'Первое']);
});
