/*
 * Maps status codes to a label, a tone and a filter group through one table. Label and tone come
 * straight from the table, while the group also weighs the parcel's dates, so a parcel can be
 * filed under a group that its badge does not name.
 */
import type { ShipmentRecord } from './shipment';

export type ShipmentTone = 'green' | 'blue' | 'amber' | 'red' | 'neutral';
export type ShipmentStatusGroup = 'paid' | 'shipped' | 'completed' | 'other';

interface Status {
  /**
   * In lower case, as statusOf lowers just the status it is given.
   */
  codes: string[];
  text: string;
  tone: ShipmentTone;
  /** Unless given, whether it has been paid decides. */
  group?: ShipmentStatusGroup;
}

/**
 * Has a name of its own because isShipmentPreDispatch compares by identity; a copy of it in
 * STATUSES would break that.
 */
const PRE_DISPATCH: Status = {
  codes: ['paid', 'created', 'draft', 'new', 'pending', 'processing', 'prepared', 'packing'],
  text: 'Оплачено',
  tone: 'neutral',
  group: 'paid',
};

const STATUSES: Status[] = [
  PRE_DISPATCH,
  { codes: [''], text: 'Статус неизвестен', tone: 'neutral' },
  { codes: ['assembling'], text: 'В сборке', tone: 'neutral' },
  { codes: ['assembled'], text: 'Собран', tone: 'neutral' },
  {
    codes: ['shipped', 'sent', 'in_transit', 'transit', 'handover'],
    text: 'Отправлено',
    tone: 'blue',
    group: 'shipped',
  },
  { codes: ['arrived', 'ready_for_pickup'], text: 'Отправлено', tone: 'amber', group: 'shipped' },
  { codes: ['delivered', 'done', 'completed'], text: 'Вручено', tone: 'green', group: 'completed' },
  { codes: ['cancelled', 'canceled'], text: 'Заказ отменён', tone: 'red', group: 'other' },
  {
    codes: ['failed', 'error', 'exception', 'returned'],
    text: 'Проблема с доставкой',
    tone: 'red',
    group: 'other',
  },
  { codes: ['delivery_issue'], text: 'Доставка уточняется', tone: 'neutral' },
];

const statusOf = (status: string) => STATUSES.find(({ codes }) => codes.includes(status.toLowerCase()));

/**
 * An unknown code is shown as it came, in the neutral tone.
 */
export const formatShipmentStatus = (status: string) => statusOf(status)?.text ?? status;
export const getShipmentStatusTone = (status: string): ShipmentTone => statusOf(status)?.tone ?? 'neutral';
export const isShipmentPreDispatch = (status: string) => statusOf(status) === PRE_DISPATCH;

/** What has happened to the parcel tells more than its status, which may lag behind or have been cancelled since. */
export function getShipmentStatusGroup(shipment: ShipmentRecord): ShipmentStatusGroup {
  // Undefined both for an unknown code and for an entry without a group, such as 'assembling'.
  const group = statusOf(shipment.status)?.group;
  if (shipment.delivered_at || group === 'completed') return 'completed';
  if (shipment.dispatched_at || group === 'shipped') return 'shipped';
  // A cancelled parcel keeps 'other' even with paid_at, while 'assembling' with paid_at becomes
  // 'paid'.
  return group ?? (shipment.paid_at ? 'paid' : 'other');
}
