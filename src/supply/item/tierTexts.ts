import { formatGrouped } from '@/lib/numbers';
import type { SupplyParticipationTier } from '../records/supplyTier';
import { quotaAccent } from '../quota/quotaAccent';

type Reservation = SupplyParticipationTier['reservation_preview'];

/** The badge: "XL" of "XL – на месяц". A title that names no level stays whole. */
export function formatTierLevelTitle(title: string): string {
  const [, level] = /^(XL|[SML])(?=[\s.–—-]|$)/i.exec(title.trim()) ?? [];
  return level?.toUpperCase() ?? title.trim();
}

export function formatTierPackageWeight(grams: number | null): string {
  return grams !== null && grams > 0 ? `${formatGrouped(grams)}\u00a0г` : 'Вес не указан';
}

export function formatTierSupplyVolume(grams: number | null): string {
  const weight = formatTierPackageWeight(grams);
  return weight === formatTierPackageWeight(null) ? weight : `${weight} смеси`;
}

/** Empty for an amount that books nothing. */
const formatTierReservationValue = (amount: number | null, unit: string) =>
  amount !== null && amount > 0 ? `${formatGrouped(amount)}\u00a0${unit}` : '';

const reservedValues = ({ protein_eq_g, carb_eq_g, kcal_eq }: Reservation) => ({
  protein: formatTierReservationValue(protein_eq_g, 'г'),
  carbs: formatTierReservationValue(carb_eq_g, 'г'),
  energy: formatTierReservationValue(kcal_eq, 'ккал'),
});

/** What joining at this tier books against the member's quotas. */
export function buildTierReservationMetrics(preview: Reservation) {
  const { protein, carbs, energy } = reservedValues(preview);
  return [
    {
      id: 'protein',
      label: 'Списание белковой квоты',
      value: protein,
      accent: quotaAccent('protein_eq'),
    },
    { id: 'carbs', label: 'Списание углеводной квоты', value: carbs, accent: quotaAccent('carb_eq') },
    { id: 'energy', label: 'Энергетическая ценность', value: energy, accent: quotaAccent('kcal_eq') },
  ].filter(({ value }) => value);
}

/** The same in a sentence that begins as the service words it; without that beginning there is none. */
export function formatTierReservationConfirmation(preview: Reservation, quotaOpenText: string): string {
  const { protein, carbs, energy } = reservedValues(preview);
  const leadIn = quotaOpenText.replace(/\s+/g, ' ').trim();
  const quotas = [protein && `белковой квоты: ${protein}`, carbs && `углеводной квоты: ${carbs}`];
  const parts = [
    quotas.filter(Boolean).join(' / '),
    energy && `Энергетическая ценность объёма: ${energy}`,
  ].filter(Boolean);
  return leadIn && parts.length > 0 ? [leadIn, ...parts].join(' ') : '';
}
