import type { EveningScales, StoredAnswers } from '../records/storedAnswers';

/** What the member thinks shaped the day. */
export const SELF_HYPOTHESIS_CHOICES = [
  { id: 'resource', label: 'Сон и энергия' },
  { id: 'food_rhythm', label: 'Время и состав еды' },
  { id: 'movement_training', label: 'Движение или тренировка' },
  { id: 'logistics', label: 'Работа и логистика' },
  { id: 'unsure', label: 'Пока не уверен' },
] as const;

export type SelfHypothesis = (typeof SELF_HYPOTHESIS_CHOICES)[number]['id'];

/** The evening as it is being filled in, and as it is sent. */
export interface DayReviewAnswers extends EveningScales {
  self_hypothesis: SelfHypothesis | null;
  steps: number | null;
  target_steps: number | null;
  comment: string;
}

export const EMPTY_ANSWERS: DayReviewAnswers = {
  self_hypothesis: null,
  sleep_1_5: null,
  mood_1_5: null,
  energy_1_5: null,
  hunger_1_5: null,
  nutrition_logged_1_5: null,
  day_control_1_5: null,
  steps: null,
  target_steps: null,
  comment: '',
};

const MAX_STEPS = 200_000;

/** The digits of what was typed, whatever stands between them: "8 000". */
export function typedSteps(text: string): number | null {
  const digits = text.replace(/\D/g, '');
  return digits ? Math.min(Number(digits), MAX_STEPS) : null;
}

/** Puts a stored evening back into the form. The rating of its reading is no answer and stays out. */
export function savedAnswersFromReview(stored: StoredAnswers | null): DayReviewAnswers {
  if (!stored) return EMPTY_ANSWERS;
  const { review_feedback: _rating, self_hypothesis, ...answers } = stored;
  const choice = SELF_HYPOTHESIS_CHOICES.find(({ id }) => id === self_hypothesis);
  return { ...answers, self_hypothesis: choice?.id ?? null };
}
