import { readRecord, readText, type JsonRecord } from '../read';

export const RECEIPT_EVENTS = ['read', 'dismissed', 'acknowledged'] as const;
export type ReceiptEvent = (typeof RECEIPT_EVENTS)[number];

/** A notice of the cooperative. A text that the service left out is empty. */
export interface Announcement {
  notification_id: string;
  title: string;
  message: string;
  action_label: string;
  /** A web address, or a path of the app. */
  action_url: string;
  is_active: boolean;
  /** The event that settles the notice, "read_or_dismissed" for either of the two, or "none". */
  confirmation_mode: string;
  /** Settled, as far as the service knows. */
  confirmed: boolean;
  created_at: string;
  /** The receipts that the service holds, by event. */
  receipt_events: JsonRecord;
}

export function readAnnouncement(item: JsonRecord): Announcement {
  return {
    notification_id: readText(item.notification_id),
    title: readText(item.title),
    message: readText(item.message),
    action_label: readText(item.action_label),
    action_url: readText(item.action_url),
    is_active: item.is_active !== false,
    confirmation_mode: readText(item.confirmation_mode) || 'none',
    confirmed: Boolean(item.confirmed),
    created_at: readText(item.created_at),
    receipt_events: readRecord(item.receipt_events),
  };
}

export function completes({ confirmation_mode: mode }: Announcement, event: ReceiptEvent): boolean {
  return mode === event || (mode === 'read_or_dismissed' && event !== 'acknowledged');
}

export const titleOf = (notice: Announcement) => notice.title || 'Уведомление';
export const actionLabelOf = (notice: Announcement) => notice.action_label || 'Открыть';

/** Null for an address that is neither, such as one that would start some other app. */
export function actionTarget({ action_url: url }: Announcement): 'web' | 'app' | null {
  if (/^https?:\/\//i.test(url)) return 'web';
  return url.startsWith('/') ? 'app' : null;
}
