/*
 * Words and colours for how sure the data of an archived day is. Tone, value and hint look the
 * level up in one map, and each has a fallback for a level that is not in it.
 */
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { mapAccuracyText } from '../labels/mapAccuracyText';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';

type DataConfidence = NonNullable<DayReviewArchiveItem['data_confidence']>;

const { champagne, green, violet } = vmPremiumTheme.colors;

const LEVELS = new Map([
  ['high', { value: 'высокая', title: 'данных достаточно', color: green }],
  ['medium', { value: 'средняя', title: 'данных достаточно для версии', color: violet }],
  ['low', { value: 'видно мало', title: 'данных мало', color: champagne }],
]);

export const confidenceTone = ({ level }: DataConfidence) => LEVELS.get(level)?.color ?? violet;

const accessTitle = ({ level }: DataConfidence) => LEVELS.get(level)?.title ?? 'данных достаточно для версии';

/**
 * An unknown level shows the record's own label, or the general title if that is empty.
 */
export const archiveConfidenceValue = (confidence: DataConfidence) =>
  LEVELS.get(confidence.level)?.value ?? (confidence.label || accessTitle(confidence));

/** What the confidence rests on: the meals, or where nobody counted them the diary as a whole. */
export function archiveConfidenceHint(confidence: DataConfidence, day: DayReviewArchiveItem): string {
  // Null means not counted. A count of 0 is kept and reads "0 приёмов".
  const meals = confidence.confirmed_meals_count;
  const basis = meals === null ? mapAccuracyText(day.map_accuracy) : `${meals} приёмов`;
  return `${basis} · ${accessTitle(confidence)}`;
}
