import { cleanPickupTitle } from '@/lib/supply/cleanPickupTitle';
import { formatGrouped } from '@/lib/numbers';
import type { SupplyEnrollment } from '@/supply/records/supplyEnrollment';
import { formatMetricValue } from './amountTexts';

/** What a card lists: the name of a field and its value. */
export type DetailLine = [name: string, value: string];

const BOOKED = [
  ['Белковая квота', 'protein_eq_g'],
  ['Углеводная квота', 'carb_eq_g'],
  ['Энергетическая ценность', 'kcal_eq'],
] as const;

/** The package's weight and what it takes from the quotas. */
export function reservedVolumeText(
  { reservation_snapshot }: Pick<SupplyEnrollment, 'reservation_snapshot'>,
  format = formatMetricValue,
): string {
  const { package_weight_g, reservation } = reservation_snapshot ?? {};
  const parts = BOOKED.filter(([, metric]) => (reservation?.[metric] ?? 0) > 0).map(
    ([name, metric]) => `${name}: ${format(metric, reservation?.[metric])}`,
  );
  if ((package_weight_g ?? 0) > 0) parts.unshift(`${formatGrouped(package_weight_g ?? 0)}\u00a0г`);
  return parts.join(' · ') || '—';
}

const POINT_TYPES = new Map([
  ['TOBACCO', 'Касса'],
  ['POSTAMAT', 'Постамат'],
  ['ISSUE_POINT', 'ПВЗ'],
]);

export const formatPickupType = (type: string) => POINT_TYPES.get(type.trim().toUpperCase()) ?? type.trim();

const joined = (...parts: string[]) => parts.filter(Boolean).join(' • ') || 'Не выбран';

function placeLine(enrollment: SupplyEnrollment): DetailLine {
  const { delivery_mode, delivery_pickup_point_snapshot: point } = enrollment;
  const { delivery_address_snapshot: address } = enrollment;
  if (delivery_mode === 'pickup_point') {
    const { title = '', provider_point_type = '', address_line = '' } = point ?? {};
    return ['ПВЗ', joined(cleanPickupTitle(title), formatPickupType(provider_point_type), address_line)];
  }
  if (delivery_mode === 'door') {
    const { title = '', city = '', address_line = '', postal_code = '' } = address ?? {};
    return ['Адрес доставки', joined(title, city, address_line, postal_code)];
  }
  return ['Получение', 'Пока не выбрано. До оплаты нужно будет выбрать адрес или ПВЗ.'];
}

const MODES = new Map([
  ['pickup_point', 'Пункт выдачи'],
  ['door', 'Курьер до двери'],
]);

export function deliveryLines(enrollment: SupplyEnrollment): DetailLine[] {
  const { delivery_quote_snapshot: quote, delivery_pickup_point_snapshot: point } = enrollment;
  const { eta_min_days = null, eta_max_days = null } = quote ?? {};
  const isDated = eta_min_days !== null && eta_max_days !== null;
  return [
    ['Режим', MODES.get(enrollment.delivery_mode) ?? 'Не выбран'],
    ['Перевозчик', quote?.carrier_title || point?.carrier_code || '—'],
    ['Срок', isDated ? `${eta_min_days}–${eta_max_days} дн.` : '—'],
    placeLine(enrollment),
  ];
}
