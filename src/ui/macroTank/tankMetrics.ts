import { fnv1a } from '@/lib/hash';
import { clamp, formatNumber } from '@/lib/numbers';
import type { Macros } from '@/lib/nutrition/per100';
import { readLenientNumber } from '@/lib/read';
import type { IconName } from '../Icon';
import { isOverGoal } from '../isOverGoal';
import { vmPremiumTheme } from '../vmPremiumTheme';

/** Numbers or numeric texts; anything else counts as 0. */
type TankFigures = { [Key in keyof Macros]?: number | string | null };

export interface TankInputs {
  /** Null while it is unknown what the day holds: the rows then show a dash, not a zero. */
  confirmedTotals?: TankFigures | null;
  /** What the day would add up to if the meal being edited were confirmed. */
  previewTotals?: TankFigures;
  targets: TankFigures;
  /** Fixes the shape of the lines; without one they change with the figures. */
  shapeSeed?: string;
}

export interface TankMetric {
  key: keyof Macros;
  label: string;
  spokenLabel: string;
  icon: IconName;
  color: string;
  unit: string;
  isKnown: boolean;
  confirmedValue: number;
  /** Never less than what is confirmed. */
  previewValue: number;
  target: number;
  seed: number;
}

const { nutrient } = vmPremiumTheme;

const ROWS = [
  {
    key: 'kcal',
    label: 'Ккал',
    spokenLabel: 'Калории',
    icon: 'fire',
    color: nutrient.calories,
    unit: 'ккал',
  },
  { key: 'protein', label: 'Б', spokenLabel: 'Белки', icon: 'arm-flex', color: nutrient.protein, unit: 'г' },
  { key: 'fat', label: 'Ж', spokenLabel: 'Жиры', icon: 'oil', color: nutrient.fat, unit: 'г' },
  { key: 'carbs', label: 'У', spokenLabel: 'Углеводы', icon: 'molecule', color: nutrient.carbs, unit: 'г' },
] as const;

const WIDEST_TOLERANCE_PERCENT = 50;

const figure = (value: unknown) => readLenientNumber(value) ?? 0;
const shareOf = (value: number, target: number) => (target > 0 ? Math.max(0, value / target) : 0);

export function tankMetrics({ targets, shapeSeed, ...totals }: TankInputs): TankMetric[] {
  const isKnown = totals.confirmedTotals !== null;
  const confirmedTotals = totals.confirmedTotals ?? {};
  const previewTotals = (isKnown && totals.previewTotals) || confirmedTotals;
  const seedText =
    shapeSeed ||
    [previewTotals, targets].flatMap((figures) => ROWS.map(({ key }) => figure(figures[key]))).join(':');
  return ROWS.map((row) => {
    const confirmedValue = figure(confirmedTotals[row.key]);
    return {
      ...row,
      isKnown,
      confirmedValue,
      previewValue: Math.max(confirmedValue, figure(previewTotals[row.key])),
      target: figure(targets[row.key]),
      seed: fnv1a(`${seedText}:${row.key}`),
    };
  });
}

/** How far along the chart, from 0 to 1, the confirmed and the previewed food reach. */
export function readingOf({ confirmedValue, previewValue, target }: TankMetric) {
  const share = shareOf(previewValue, target);
  return {
    confirmedShare: Math.min(1, shareOf(confirmedValue, target)),
    previewShare: Math.min(1, share),
    percent: Math.round(share * 100),
    isOver: isOverGoal(previewValue, target),
  };
}

/** Empty unless every row that has a target is within the tolerance of it. */
export function normLabel(metrics: readonly TankMetric[], tolerancePercent: unknown = 10): string {
  const tolerance = clamp(figure(tolerancePercent), 0, WIDEST_TOLERANCE_PERCENT);
  const targeted = metrics.filter(({ target }) => target > 0);
  // Multiplied out: 110 of 100 as a share comes to a hair over 110 %.
  const isWithin = ({ previewValue, target }: TankMetric) =>
    Math.abs(previewValue - target) * 100 <= tolerance * target;
  return targeted.length > 0 && targeted.every(isWithin) ? `±${formatNumber(tolerance)}%: норма` : '';
}

/** All that a row shows in figures, lengths and colour, in words. */
export function spokenMetric(metric: TankMetric): string {
  const { spokenLabel, confirmedValue, previewValue, target, unit } = metric;
  if (!metric.isKnown) return `${spokenLabel}: пока неизвестно`;
  const { percent, isOver } = readingOf(metric);
  const value = formatNumber(previewValue);
  const confirmed = formatNumber(confirmedValue);
  const amount =
    target > 0
      ? `${value} из ${formatNumber(target)} ${unit}, ${isOver ? `выше цели на ${percent - 100}` : percent}%`
      : `${value} ${unit}, цели нет`;
  return `${spokenLabel}: ${amount}${confirmed === value ? '' : `, подтверждено ${confirmed} ${unit}`}`;
}
