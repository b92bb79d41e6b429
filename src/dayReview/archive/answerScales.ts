/*
 * Ties each answer metric of an archived day to a short label, a full one and a colour, in one
 * ordered list without state.
 */
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';

const { champagne, green, red, violet } = vmPremiumTheme.colors;

type AnswerMetrics = DayReviewArchiveItem['answer_metrics'];

interface AnswerScale {
  /**
   * Typed by the archive record, so a misspelt metric fails to compile.
   */
  key: keyof AnswerMetrics;
  label: string;
  /** The label in full. */
  spoken: string;
  /**
   * Four scales take theme colours, sleep and nutrition have their own.
   */
  color: string;
}

/** The evening's six scales, as the archive names them. */
export const ANSWER_SCALES: AnswerScale[] = [
  { key: 'sleep_1_5', label: 'сон', spoken: 'сон', color: '#8fb8ff' },
  { key: 'mood_1_5', label: 'настр.', spoken: 'настроение', color: champagne },
  { key: 'energy_1_5', label: 'энергия', spoken: 'энергия', color: green },
  { key: 'hunger_1_5', label: 'голод', spoken: 'голод', color: red },
  { key: 'nutrition_logged_1_5', label: 'учет', spoken: 'учёт питания', color: '#a879ff' },
  { key: 'day_control_1_5', label: 'контр.', spoken: 'контроль дня', color: violet },
];
