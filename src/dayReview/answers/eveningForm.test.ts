/*
 * Checks how typed steps become a number and how a stored evening is turned back into form
 * answers.
 */
import { readStoredAnswers } from '../records/storedAnswers';
import { EMPTY_ANSWERS, savedAnswersFromReview, typedSteps } from './eveningForm';

test.each([
  ['8 000', 8000],
  ['нет', null],
  ['', null],
  ['0', 0],
  ['1234567', 200_000],
])('steps typed as "%s" are %s', (text, steps) => expect(typedSteps(text)).toBe(steps));

test('a stored evening comes back into the form without its rating, and with a version that the form offers', () => {
  // 300,000 steps lie above the limit for typed text and still come back unchanged, as that limit
  // belongs to typing alone. The spaces around the version are trimmed, but its case must match.
  const stored = { ...EMPTY_ANSWERS, sleep_1_5: 2.5, steps: 300_000, comment: 'Дорога' };
  const back = (self_hypothesis: string) =>
    savedAnswersFromReview(
      readStoredAnswers({ ...stored, self_hypothesis, review_feedback: { value: 'hit' }, more: 1 }),
    );
  expect(back(' logistics ')).toEqual({ ...stored, self_hypothesis: 'logistics' });
  expect(back('LOGISTICS')).toEqual({ ...stored, self_hypothesis: null });
});
