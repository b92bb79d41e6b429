/*
 * Holds the choices the member can press and works out which of them are marked. The service keeps
 * accuracy, tone, depth and reason apart, while the app sends one `FeedbackChoice` at a time;
 * `chosenOf` brings the two together. For accuracy, tone and depth it asks the stored field first,
 * then the stored `value`, then the latest choice on the screen.
 */
import type { IconName } from '@/ui/Icon';
import type { ReviewFeedback } from '../records/reviewFeedback';
import { type Accuracy, type FeedbackChoice, isAccuracy, type MissReason } from './feedbackChoices';

/**
 * `value` is what gets sent and compared; `label` and `hint` are shown. For the reasons, both
 * texts also end up inside the receipts.
 */
export interface CalibrationChoice<Value> {
  value: Value;
  label: string;
  hint: string;
  icon: IconName;
}

export const ACCURACY_CHOICES: CalibrationChoice<Accuracy>[] = [
  { value: 'hit', label: 'Попало', hint: 'вывод совпал', icon: 'target' },
  { value: 'partial', label: 'Частично', hint: 'часть верна', icon: 'circle-half-full' },
  { value: 'miss', label: 'Мимо', hint: 'искать другую причину', icon: 'close-circle-outline' },
];

/** How the next readings should speak. */
export const DELIVERY_CHOICES: CalibrationChoice<Exclude<FeedbackChoice, Accuracy>>[] = [
  { value: 'too_hard', label: 'Мягче', hint: 'снизить жёсткость', icon: 'shield-outline' },
  { value: 'want_more', label: 'Глубже', hint: 'больше деталей', icon: 'magnify-plus-outline' },
  { value: 'harder', label: 'Жёстче', hint: 'говорить прямее', icon: 'fire' },
  { value: 'sport', label: 'Спорт', hint: 'через результат', icon: 'dumbbell' },
  { value: 'calm', label: 'Спокойнее', hint: 'ровный разбор', icon: 'weather-night' },
];

/**
 * Shown in this order. The hints are set into sentences by `feedbackReceipt`, so they have to read
 * well after a colon and without a full stop.
 */
export const missReasons: CalibrationChoice<MissReason>[] = [
  {
    value: 'wrong_cause',
    label: 'Не причина',
    hint: 'проверить другое объяснение',
    icon: 'source-branch-remove',
  },
  { value: 'too_confident', label: 'Смело', hint: 'снизить напор', icon: 'speedometer-slow' },
  { value: 'missing_context', label: 'Контекст', hint: 'день был сложнее', icon: 'comment-search-outline' },
  { value: 'data_gap', label: 'Мало данных', hint: 'не гадать', icon: 'file-question-outline' },
  { value: 'tone_miss', label: 'Тон', hint: 'иначе говорить', icon: 'tune-vertical' },
];

/**
 * Gives undefined for no code and for a code that is not in the list, so an unfamiliar reason is
 * treated like none.
 */
export const missReasonByCode = (code?: string) => missReasons.find(({ value }) => value === code);

/**
 * 'want_more' is left out because it is about depth: it may be marked next to a tone, never in
 * place of one.
 */
const TONES = ['too_hard', 'harder', 'sport', 'calm'] as const;
/**
 * Narrows a plain string to one of the tones. Undefined becomes an empty string, which matches
 * none.
 */
const toneIn = (value = '') => TONES.find((tone) => tone === value);

/**
 * `value` helps when the stored choice was a rating but `accuracy` is missing: value "partial"
 * gives "partial", while value "calm" gives nothing.
 */
const feedbackAccuracy = (feedback: ReviewFeedback | null) =>
  [feedback?.accuracy ?? '', feedback?.value ?? ''].find(isAccuracy);

/**
 * The service's 'softer' is the choice 'too_hard'; the other tones are looked up under their own
 * names. Tone 'softer' with value 'sport' therefore gives 'too_hard', since the tone field goes
 * first.
 */
const feedbackToneValue = (feedback: ReviewFeedback | null) =>
  feedback?.tone === 'softer' ? 'too_hard' : (toneIn(feedback?.tone) ?? toneIn(feedback?.value));

/**
 * Depth has a single choice, so the result is 'want_more' or nothing. Other depths of the service
 * mark no radio.
 */
const feedbackDepthValue = (feedback: ReviewFeedback | null) =>
  feedback?.depth === 'deeper' || feedback?.value === 'want_more' ? 'want_more' : undefined;

/** What the member has chosen of each kind. `value` is the latest choice, whatever it was about. */
export const chosenOf = (feedback: ReviewFeedback | null, value: string) => ({
  accuracy: feedbackAccuracy(feedback) ?? [value].find(isAccuracy),
  tone: feedbackToneValue(feedback) ?? toneIn(value),
  depth: feedbackDepthValue(feedback) ?? (value === 'want_more' ? value : undefined),
  reason: feedback?.reason_code,
});
