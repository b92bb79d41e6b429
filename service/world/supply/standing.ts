/*
 * Works out quota figures for display in two ways. profilePreview multiplies a programme's
 * per-kilogram quotas by a body weight, so it needs no member; ownQuota adds up what a member's
 * running quotas hold and falls back to an inactive answer when there are none. Both go through
 * metricsIn and take codes and titles from METRICS, but the preview carries unscaled amounts
 * beside worded ones, while the bars carry numbers scaled to the unit they name.
 */
import { addDays, formatDayAndMonth } from '@/lib/localDay';
import { formatGrouped, formatNumber } from '@/lib/numbers';
import type { Member } from '../member';
import { runningQuotas } from '../quotas';
import { METRICS, metricsIn, type Metric, type Programme, type QuotaMetrics } from './programmes';

function inWords(metric: Metric, amount: number): string {
  if (metric === 'kcal_eq') return `${formatGrouped(amount)} ккал`;
  // 999 stays in grams, while 1500 is divided to 1.5 and worded in kilograms.
  return amount < 1000 ? `${formatGrouped(amount)} г` : `${formatNumber(amount / 1000)} кг`;
}

/** The most that a member of that weight may take in a period. */
export function profilePreview({ quotaPerKg }: Programme, weightKg: number | undefined) {
  // A weight of zero is treated like a missing one: the label asks for it and no metric is listed.
  if (!weightKg) return { label: 'Укажите вес в профиле, чтобы увидеть свой объём', metrics: [] };
  const metrics = metricsIn(quotaPerKg).map((metric) => {
    // Rounded once here, so the number and its wording agree: 1.6 per kg at 72.5 kg gives 116.
    const total = Math.round((quotaPerKg[metric] ?? 0) * weightKg);
    return {
      id: METRICS[metric].code,
      title: METRICS[metric].title,
      remain_g: total,
      total_g: total,
      display_remain: inWords(metric, total),
      display_used: inWords(metric, 0),
      display_total: inWords(metric, total),
    };
  });
  const label = metrics.map(({ title, display_total }) => `${title} ${display_total}`).join(' · ');
  return { label, metrics };
}

/** A month of creatine is less than 0.1 kg. */
const UNITS: Partial<Record<Metric, string>> = { kcal_eq: 'kcal', creatine_eq_g: 'g' };

/** What a programme's answers say of the member's own quota; the same of whoever has none as of a guest. */
export function ownQuota(programme: Programme, member: Member | null) {
  const running = member ? runningQuotas(member, programme.id) : [];
  // The last running quota supplies the tier, item and period texts, though the bars sum all of
  // them.
  const latest = running.at(-1);
  if (!latest) return { is_active_for_user: false, quota_bars: [] };
  const sum = (part: 'total' | 'used' | 'remain', metric: Metric) =>
    running.reduce((total, quota) => total + (quota[part][metric] ?? 0), 0);
  // Merged only for its keys, so that a metric found in any one quota gets a bar; amounts
  // overwritten here are summed separately.
  const all: QuotaMetrics = Object.assign({}, ...running.map(({ total }) => total));
  const quota_bars = metricsIn(all).map((metric) => {
    const unit = UNITS[metric] ?? 'kg';
    const shown = (amount: number) => (unit === 'kg' ? amount / 1000 : amount);
    // Summed before scaling, since the percentage is the share that remains: 1000 of 4000 gives
    // 25, and a zero total gives 0 instead of a division by zero.
    const [total, remain] = [sum('total', metric), sum('remain', metric)];
    return {
      code: METRICS[metric].code,
      title: METRICS[metric].title,
      percent: total > 0 ? Math.round((100 * remain) / total) : 0,
      remain: shown(remain),
      used: shown(sum('used', metric)),
      total: shown(total),
      unit,
    };
  });
  return {
    is_active_for_user: true,
    quota_bars,
    calculated_volume_text: `Участие на уровне ${latest.tier_title}`,
    active_item_title: latest.item_title,
    next_window_text:
      latest.period_end && `Новый период начнётся ${formatDayAndMonth(addDays(latest.period_end, 1))}`,
  };
}
