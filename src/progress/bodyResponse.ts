/*
 * Turns the service's index of how the body responds into texts for display, with empty strings
 * and an empty list where something is absent. The card function settles on one index for the
 * shown week, or on null, and reads everything else off it. The lookups for a factor's icon and
 * colour ignore case, as the data-quality text does, and fall back to a default for a value that
 * they don't know.
 */
import type { IconName } from '@/ui/Icon';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { fmtNum } from './figureTexts';
import type { ProgressState } from './progressState';

const { green, amber, red, champagne } = vmPremiumTheme.colors;

const MAX_FACTORS = 5;

const DATA_QUALITY = new Map([
  ['high', 'качество фактов высокое'],
  ['medium', 'качество фактов среднее'],
  ['low', 'качество фактов низкое'],
]);

const FACTOR_ICONS = new Map<string, IconName>([
  ['nutrition', 'silverware-fork-knife'],
  ['training', 'dumbbell'],
  ['recovery', 'sleep'],
  ['body', 'tape-measure'],
  ['execution', 'check-circle-outline'],
]);

const TONE_COLORS = new Map<string, string>([
  ['good', green],
  ['warning', amber],
  ['bad', red],
]);

const percentText = (percent: number | null | undefined) => (percent == null ? '' : `${fmtNum(percent, 0)}%`);

/** How the body responds, for the card and for the overview's line. The service judges the current week only. */
export function bodyResponseCard({
  weeklyDecision,
  bodyResponseIndex,
  selectedWeek,
}: Pick<ProgressState, 'weeklyDecision' | 'bodyResponseIndex' | 'selectedWeek'>) {
  const isOfShownWeek = !selectedWeek || selectedWeek.is_current;
  // The index that comes with the weekly decision goes before the separate one. For a week that
  // isn't current neither counts, so the card keeps its default title and empty texts.
  const index = isOfShownWeek ? (weeklyDecision.body_response_index ?? bodyResponseIndex) : null;
  const names = index?.strategy_names;
  const quality = index?.data_quality;
  return {
    isAvailable: index !== null,
    responseTitle: index?.progress_verdict.title || names?.week_title || 'Индекс отклика тела',
    responsePercent: percentText(index?.percent),
    body: index?.progress_verdict.body || index?.summary || index?.next_action || '',
    nutritionTitle: names?.nutrition_title ?? '',
    trainingTitle: names?.training_title ?? '',
    confidence: index?.confidence_percent == null ? '' : `${percentText(index.confidence_percent)} фактов`,
    dataQuality: quality
      ? formatBodyResponseDataQualityText(quality.overall_level, quality.overall_score)
      : '',
    factors: index?.factor_cards.slice(0, MAX_FACTORS) ?? [],
  };
}

function formatBodyResponseDataQualityText(level: string, score: number | null): string {
  const text = DATA_QUALITY.get(level.toLowerCase()) ?? 'качество фактов формируется';
  // A missing score drops out together with its space, while a score of 0 stays, because its text
  // isn't empty.
  return [text, percentText(score)].filter(Boolean).join(' ');
}

export const bodyResponseFactorIcon = (id: string): IconName =>
  FACTOR_ICONS.get(id.toLowerCase()) ?? 'chart-line-variant';

export const bodyResponseFactorToneColor = (tone: string) => TONE_COLORS.get(tone.toLowerCase()) ?? champagne;
