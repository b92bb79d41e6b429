/*
 * Words a programme for its screen: an icon and a heading for the category, and the volume with
 * its rows. volumeOf phrases the period and hands it to one of two builders, for the running quota
 * or for the profile's maximum, and both return the same shape, so the card needs no cases.
 */
import type { IconName } from '@/ui/Icon';
import { formatQuotaValue } from '../quota/formatQuotaValue';
import type { SupplyProgram } from '../records/supplyProgram';

const ICONS = new Map<string, IconName>([
  ['protein', 'shield-plus-outline'],
  ['carb', 'lightning-bolt-outline'],
  ['mass', 'dumbbell'],
  ['creatine', 'atom'],
]);

const SECTION_TITLES = new Map([
  ['protein', 'Источник белка'],
  ['mass', 'Базовый вариант набора'],
  ['carb', 'Источник углеводного обеспечения'],
  ['creatine', 'Вариант креатинового обеспечения'],
]);

export const getCategoryIcon = (category: string) => ICONS.get(category.toLowerCase()) ?? 'cube-outline';
export const getSectionTitle = (category: string) => SECTION_TITLES.get(category) ?? 'Вариант обеспечения';

/** One kind of quota: how much of it there is, over a bar. */
interface VolumeRow {
  /**
   * Also the row's React key and the kind its bar is drawn for, so it must not repeat within a
   * volume.
   */
  code: string;
  title: string;
  amountLabel: string;
  amount: string;
  /**
   * On a scale from 0 to 100, as the bar's maximum is 100.
   */
  percent: number;
  /** What the bar runs between. */
  details: string[];
}

interface ProgramVolume {
  label: string;
  value: string;
  /** Under the value; empty ones are left out. */
  notes: string[];
  rows: VolumeRow[];
  /**
   * An empty text draws no line.
   */
  nextWindow: string;
}

function runningQuota(program: SupplyProgram, period: string): ProgramVolume {
  // The bars bring numbers with a unit, so the amounts are formatted here, while the percentage is
  // taken over as it comes. Without an active item the second note is empty and the card drops it.
  const { calculated_volume_text, active_item_title, next_window_text, quota_bars } = program;
  return {
    label: 'Текущая квота',
    value: calculated_volume_text || 'Активная квота доступна',
    notes: [
      `Ниже показан текущий доступный объём по модулю${period}.`,
      active_item_title && `Активный вариант: ${active_item_title}`,
    ],
    nextWindow: next_window_text,
    rows: quota_bars.map(({ code, title, unit, percent, remain, used, total }) => ({
      code,
      title,
      amountLabel: 'остаток',
      amount: formatQuotaValue(remain, unit),
      percent,
      details: [`было: ${formatQuotaValue(used, unit)}`, `лимит: ${formatQuotaValue(total, unit)}`],
    })),
  };
}

/**
 * The metrics bring their amounts as finished texts, so only the percentage is worked out: 1450
 * left of 2900 gives 50. A total of zero gives 0, where dividing would give NaN.
 */
function mostAllowed({ profile_preview: { label, metrics } }: SupplyProgram, period: string): ProgramVolume {
  return {
    label: 'Доступный максимум',
    value: label || 'Доступный максимум по вашему профилю',
    notes: [`Это не активная квота. Это верхняя граница участия, доступная по вашему профилю${period}.`],
    nextWindow: '',
    rows: metrics.map((metric) => ({
      code: metric.id,
      title: metric.title,
      amountLabel: 'доступно',
      amount: metric.display_remain,
      percent: metric.total_g > 0 ? (metric.remain_g / metric.total_g) * 100 : 0,
      details: [`использовано: ${metric.display_used}`, `всего: ${metric.display_total}`],
    })),
  };
}

/** The member's running quota, or else the most that their profile allows. */
export function volumeOf(program: SupplyProgram): ProgramVolume {
  const { is_active_for_user, period_days } = program;
  // The leading space belongs to the phrase because it goes in right before a full stop: 30 gives
  // «по модулю на 30 дней.», and null leaves the sentence whole without a stray space.
  const period = period_days === null ? '' : ` на ${period_days}\u00a0дней`;
  return (is_active_for_user ? runningQuota : mostAllowed)(program, period);
}
