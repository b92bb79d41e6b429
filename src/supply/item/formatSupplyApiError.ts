import { readRecord, readText } from '@/lib/read';

const BY_TEXT = new Map([
  ['membership_required_for_supply', 'Оплата доступна только после оформления членства.'],
  ['Pickup point not found', 'Пункт выдачи не найден. Выберите ПВЗ ещё раз.'],
]);

const BY_CODE = new Map([
  [
    'supply_stock_not_configured',
    'Для выбранного вкуса и уровня участия пока не заведена складская позиция.',
  ],
  ['supply_stock_not_enough', 'Выбранного варианта сейчас нет в наличии.'],
  ['fivepost_quote_failed', 'Не удалось рассчитать доставку 5Post для выбранного пункта выдачи.'],
  [
    'delivery_option_type_mismatch',
    'Выбранный способ доставки не совпал с вариантом модуля. Выберите доставку ещё раз.',
  ],
]);

/** The item's own wording: unlike the checkout's, it shows any text of the service's as it is. */
export function formatSupplyApiError(detail: unknown, otherwise: string): string {
  if (typeof detail === 'string') return BY_TEXT.get(detail) ?? (detail || otherwise);
  const { code, message } = readRecord(detail);
  return BY_CODE.get(readText(code)) ?? (readText(message) || otherwise);
}
