import { readPath, readText } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { appInfo } from '@/platform/appInfo';
import { notifications } from '@/platform/notifications';
import type { NoticeData, NotificationTap } from '@/platform/notifications.types';

const COACHING_EVENTS = [
  'coaching.inquiry.received',
  'coaching.inquiry.answered',
  'coaching.relationship.ended',
  'coaching.photo.created',
  'coaching.photo.appended',
];

const ORDER_EVENTS = [
  'order_accepted',
  'shipment_assembling',
  'shipment_assembled',
  'shipment_dispatched',
  'shipment_delivered',
  'shipment_cancelled',
  'shipment_returned',
];

export interface TapRule {
  /** Null for a notice of another kind. */
  routeOf(data: NoticeData): string | null;
  /** How many routed taps are kept in mind. The tap that starts the app can be reported twice. */
  memory: number;
}

export const coachingTaps: TapRule = {
  memory: 1,
  routeOf(data) {
    const event = readText(data.event_type);
    if (!COACHING_EVENTS.includes(event)) return null;
    const ward = readText(readPath(data, 'payload.ward_id'));
    if (event.startsWith('coaching.photo.') && ward) {
      return `/(tabs)/more/coaching-photo-report?ward=${encodeURIComponent(ward)}`;
    }
    return event === 'coaching.relationship.ended'
      ? '/(tabs)/more/coaching'
      : '/(tabs)/more/trainers?inbox=1';
  },
};

export const orderTaps: TapRule = {
  memory: 100,
  routeOf(data) {
    const isShipmentNews =
      data.source === 'velmo_backend' &&
      data.target_type === 'shipment' &&
      ORDER_EVENTS.includes(readText(data.event_type));
    return isShipmentNews && readText(readPath(data, 'payload.shipment_id')) ? '/(tabs)/more/delivery' : null;
  },
};

/** Opens the page that a tapped notice is about, once, and only for the member it was sent to. */
export function createTapRouter({ routeOf, memory }: TapRule, open: (route: string) => void) {
  let routedIds: string[] = [];

  async function route(tap: NotificationTap | null, isActive: () => boolean) {
    const target = tap && routeOf(tap.data);
    if (!target) return;
    const userId = await ownIdentity();
    const isAddressee = userId && userId === readText(readPath(tap.data, 'payload.user_id'));
    if (!isActive() || !isAddressee || routedIds.includes(tap.id)) return;

    routedIds = [...routedIds, tap.id].slice(-memory);
    open(target);
    await notifications.clearLastTap();
  }

  /** Gives the way to stop. Whatever fails, the tap has still opened the app. */
  function start(): () => void {
    let active = true;
    let stopListening = () => {};
    const handle = (tap: NotificationTap | null) => void route(tap, () => active).catch(() => {});

    async function listen() {
      stopListening = await notifications.listenToTaps(handle);
      if (active) handle(await notifications.getLastTap());
      else stopListening();
    }
    if (!appInfo.build().isSandbox) listen().catch(() => {});

    return () => {
      active = false;
      stopListening();
    };
  }

  return { start };
}
