import { clock } from '@/lib/clock';
import { randomDigits } from '@/lib/random';
import { type ProductEventMetadata, type ProductEventName, sendDayReviewProductEvent } from './eveningClient';

const MAX_ID_LENGTH = 128;

/** Tells the service how the evening card is used: each event once a day. */
export function createProductEvents() {
  const instanceId = `dr-${clock.now().toString(36)}-${randomDigits(8, 36)}`;
  const sent = new Set<string>();

  /** Never fails. What did not arrive is sent when it happens again. */
  return function trackDayReviewEvent(
    { userId, day }: { userId: string; day: string },
    event: ProductEventName,
    metadata: ProductEventMetadata,
  ) {
    const key = `${day}:${event}`;
    if (!userId || !day || sent.has(key)) return;
    sent.add(key);
    sendDayReviewProductEvent(userId, {
      request_id: `${instanceId}:${key}:${event}`.slice(0, MAX_ID_LENGTH),
      event,
      ymd: day,
      metadata_json: metadata,
    }).catch(() => sent.delete(key));
  };
}
