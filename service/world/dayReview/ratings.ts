/**
 * Holds the labels for why a reading missed, and merges a member's new rating into the feedback
 * kept so far. `ratedWith` returns a new object and leaves the earlier one unchanged.
 */
export const REASON_LABELS = {
  wrong_cause: 'Не причина',
  too_confident: 'Смело',
  missing_context: 'Контекст',
  data_gap: 'Мало данных',
  tone_miss: 'Тон',
};

export type MissReason = keyof typeof REASON_LABELS;
export type Accuracy = 'hit' | 'partial' | 'miss';
export type Tone = 'softer' | 'harder' | 'sport' | 'calm';
export type Rating = { accuracy: Accuracy; reason_code?: MissReason } | { depth: 'deeper' } | { tone: Tone };

export interface Feedback {
  last_value: string;
  value: string;
  accuracy?: Accuracy;
  reason_code?: MissReason;
  reason_label?: string;
  tone?: Tone;
  depth?: 'deeper';
}

/** Accuracy, tone and depth stand side by side; a reason belongs to the accuracy that it came with. */
export function ratedWith(earlier: Feedback | undefined, rating: Rating): Feedback {
  const latest = (value: string) => ({ last_value: value, value });
  // The key that is present tells the three kinds of rating apart; accuracy is what remains.
  if ('depth' in rating) return { ...earlier, ...rating, ...latest('want_more') };
  if ('tone' in rating) {
    return { ...earlier, ...rating, ...latest(rating.tone === 'softer' ? 'too_hard' : rating.tone) };
  }
  const { accuracy, reason_code: reason } = rating;
  // Both fields are written even when undefined. A "hit" after a "miss" with `wrong_cause` thus
  // clears the old reason, which the spread of `earlier` would otherwise carry over.
  const reasons = { reason_code: reason, reason_label: reason && REASON_LABELS[reason] };
  return { ...earlier, accuracy, ...reasons, ...latest(accuracy) };
}
