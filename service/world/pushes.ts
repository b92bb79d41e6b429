/*
 * Sending a push here only appends a record to the member's list.
 */
import { memberPart, type Member } from './member';

/** What the member's phones would have received, newest last. */
export const pushesOf = memberPart('pushes', (): { event_type: string; payload: object }[] => []);

export function sendPush(
  member: Member,
  eventType: string,
  payload: { ward_id?: string; shipment_id?: string } = {},
) {
  // Without a shipment id the spread adds nothing, so the record has neither source nor target
  // type.
  pushesOf(member).push({
    event_type: eventType,
    ...(payload.shipment_id && { source: 'velmo_backend', target_type: 'shipment' }),
    payload: { user_id: member.userId, ...payload },
  });
}
