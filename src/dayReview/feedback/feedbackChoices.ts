import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';

export type Accuracy = 'hit' | 'partial' | 'miss';

/** What the member can say of a reading with one tap: whether it fits, or how the next ones should speak. */
export type FeedbackChoice = Accuracy | 'want_more' | 'too_hard' | 'harder' | 'sport' | 'calm';

/** Why a reading did not fit. */
export type MissReason = 'wrong_cause' | 'too_confident' | 'missing_context' | 'data_gap' | 'tone_miss';

export interface FeedbackDetails {
  reason_code?: MissReason;
}

export type DayReviewFeedbackPatch = FeedbackDetails & { request_id: string } & (
    { accuracy: Accuracy } | { depth: 'deeper' } | { tone: 'softer' | 'harder' | 'sport' | 'calm' }
  );

export const isAccuracy = (choice: string): choice is Accuracy =>
  choice === 'hit' || choice === 'partial' || choice === 'miss';

/** Names a press of a button, so that the service can tell a repeat of it from the next one. */
export const pressId = (action: 'feedback' | 'refresh') =>
  `day-review-${action}:${clock.now()}:${randomDigits(8, 36)}`;

export function feedbackPatchForSelection(
  choice: FeedbackChoice,
  details?: FeedbackDetails,
): DayReviewFeedbackPatch {
  const given = { ...details, request_id: pressId('feedback') };
  if (isAccuracy(choice)) return { ...given, accuracy: choice };
  if (choice === 'want_more') return { ...given, depth: 'deeper' };
  return { ...given, tone: choice === 'too_hard' ? 'softer' : choice };
}

const VALUE_LABELS = new Map([
  ['hit', 'попало'],
  ['partial', 'частично'],
  ['miss', 'мимо'],
  ['too_hard', 'мягче'],
  ['want_more', 'глубже'],
  ['harder', 'жёстче'],
  ['sport', 'спорт'],
  ['calm', 'спокойнее'],
]);

const TONE_LABELS = new Map([
  ['softer', 'тон мягче'],
  ['harder', 'тон жёстче'],
  ['sport', 'спортивный тон'],
  ['calm', 'спокойный тон'],
  ['balanced', 'сбалансированный тон'],
]);

/** Empty for a value that this app does not know. */
export const feedbackValueLabel = (value: string) => VALUE_LABELS.get(value) ?? '';

export const feedbackToneLabel = (tone: string) => TONE_LABELS.get(tone) ?? '';
