/*
 * Checks the food response panel and the mirror panel on what they show, hide and unfold. The
 * input goes through the real record readers first, so the panels get complete records in which a
 * missing text is empty and a missing number is null.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { readDayEvidence } from '../records/dayEvidence';
import { readDayReviewNarrative } from '../records/dayReviewNarrative';
import { DayFoodResponsePanel } from './DayFoodResponsePanel';
import { PersonalMirrorPanel } from './PersonalMirrorPanel';

/**
 * Reading the whole evidence fills in each field that a test leaves out.
 */
const foodResponse = (day_food_response: object) =>
  readDayEvidence({ nutrition: { day_food_response } }).nutrition.day_food_response;

test('the food response unfolds at a touch anywhere, and what is unknown is no zero', () => {
  // Neither the day nor its one meal has an index here, so both are read as null, and the panel
  // must put words where a 0 would mislead.
  const response = foodResponse({
    main_cause: 'Торт без белка',
    high_response_meals: [{ main_cause: 'Торт' }],
  });
  render(<DayFoodResponsePanel response={response} />);
  expect(screen.getByText('скрытый · нет числа')).toBeVisible();
  expect(screen.queryByText('что сделать')).toBeNull();

  // The press lands on the cause, not on a button, and must still unfold the panel.
  fireEvent.press(screen.getByText('Торт без белка'));
  expect(screen.getByText('приём пищи')).toBeOnTheScreen();
  expect(screen.getByText('оценка без числового балла · Торт')).toBeOnTheScreen();
  expect(screen.getByText(/^Сверь отмеченную еду/)).toBeOnTheScreen();

  // Once unfolded, the panel can be folded again through its labelled button.
  fireEvent.press(screen.getByRole('button', { name: 'Свернуть пищевую улику дня' }));
  expect(screen.queryByText('что сделать')).toBeNull();
});

/**
 * Both mirror tests share this reading, and only the driver differs: the same text as the reveal
 * in one, a text of its own in the other.
 */
const reading = {
  reveal_frame: { body: 'Сладкое вместо ужина' },
  personal_features: ['Голод выше обычного', 'Сон короче'],
  deep_reading: { evidence_trail: [{ title: 'Торт вечером' }] },
};
const renderMirror = (fields: object) =>
  render(<PersonalMirrorPanel narrative={readDayReviewNarrative(fields)} evidence={null} />);

test('the mirror does not repeat the reveal, and shows the main evidence in its place', () => {
  // The driver equals the reveal body, so it goes and takes its leverage along; the evidence title
  // and the second feature then have room.
  renderMirror({ ...reading, behavior_signature: { driver: 'Сладкое вместо ужина', leverage: 'Белок' } });
  expect(screen.queryByText(/Сладкое вместо ужина|Белок/)).toBeNull();
  expect(screen.getByText('Торт вечером')).toBeVisible();
  expect(screen.getByText('Сон короче')).toBeVisible();
  expect(screen.getByText('точность скрыта')).toBeVisible();
});

test('a driver of its own leaves room for one feature', () => {
  renderMirror({ ...reading, behavior_signature: { driver: 'Поздний ужин', leverage: 'Белок' } });
  expect(screen.getByText('Поздний ужин')).toBeVisible();
  expect(screen.getByText('Белок')).toBeVisible();
  expect(screen.queryByText(/Торт вечером|Сон короче/)).toBeNull();
});

test('a reading with nothing personal has no mirror', () => {
  renderMirror({ headline: 'Ровный день' });
  // A null tree means that the panel drew nothing, not even an empty frame.
  expect(screen.toJSON()).toBeNull();
});
