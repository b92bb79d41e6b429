/*
 * Feeds raw cards through readDayReviewCard and compares what cardStatusOf derives from them. Each
 * row names a case, a card and the fields that matter to it; other fields are not compared.
 */
import { cardStatusOf } from './cardStatus';
import { readDayReviewCard } from './records/dayReviewCard';

/**
 * Lacks day_control_1_5, so the evening is not complete.
 */
const five = { sleep_1_5: 1, mood_1_5: 2, energy_1_5: 3, hunger_1_5: 4, nutrition_logged_1_5: 5 };
const answers = { ...five, day_control_1_5: 5 };
const evidence = (steps: number, target_steps: unknown = 0) => ({ movement: { steps, target_steps } });
/**
 * The saved review has 1000 steps and the cards below 9000, which tells whose evidence was taken.
 */
const review = { answers, evidence: evidence(1000), narrative: { headline: 'Было' } };
const needs_refresh = true;

// An outdated or absent reading hands over to the card's evidence. A target of -1 suggests
// nothing, and the unknown reason drops out without disturbing the order of the others.
test.each([
  ['no card', null, { status: 'locked', evidence: null, narrative: null }],
  ['a saved evening on a locked card', { existing_review: review }, { status: 'submitted', submitted: true }],
  [
    'five answers of six, however old the facts',
    { unlocked: true, existing_review: { answers: five }, review_freshness: { needs_refresh } },
    { status: 'ready', stale: false },
  ],
  [
    'an outdated reading',
    {
      unlocked: true,
      existing_review: review,
      evidence: evidence(9000, 8000),
      review_freshness: { needs_refresh },
    },
    {
      ...{ status: 'stale', narrative: null, refreshAvailable: false, suggestedTargetSteps: 8000 },
      evidence: { movement: { steps: 9000 } },
    },
  ],
  [
    'a review that has no reading of its own',
    {
      existing_review: { answers },
      preview_narrative: { headline: 'Пока так' },
      evidence: evidence(9000, -1),
    },
    {
      narrative: { headline: 'Пока так' },
      evidence: { movement: { steps: 9000 } },
      suggestedTargetSteps: null,
    },
  ],
  [
    'a rebuild that is forbidden',
    { review_freshness: { current_evidence_fingerprint: 'f1', refresh_available: false } },
    { refreshAvailable: false },
  ],
  [
    'reasons of which one is unknown',
    { review_freshness: { reason_codes: ['training_changed', 'moon', 'nutrition_changed'] } },
    { freshnessReason: 'изменился статус тренировки, изменилось отмеченное питание' },
  ],
])('%s', (_name, card, status) => {
  // Null skips the reader, since it stands for having no card.
  expect(cardStatusOf(card && readDayReviewCard(card))).toMatchObject(status);
});
