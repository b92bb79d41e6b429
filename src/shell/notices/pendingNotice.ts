import { readAnnouncement, type Announcement } from '@/lib/announcements/announcement';
import { pendingCompletion, pendingReceipts } from '@/lib/announcements/receipts';
import { requestAnswer } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { readRecords } from '@/lib/read';
import type { AuthHeaders } from '@/lib/session/authSession';
import { dismissedNoticeIds } from './dismissedNotices';

/** The first of the service's notices that still needs the member. Fails when the service is out of reach. */
export async function findPendingNotice(userId: string, headers: AuthHeaders): Promise<Announcement | null> {
  // Read before asking: a receipt that is delivered meanwhile leaves the queue, yet may be missing from the answer.
  const [receipts, dismissedIds] = await Promise.all([pendingReceipts(userId), dismissedNoticeIds(userId)]);
  const isPending = (notice: Announcement) =>
    notice.notification_id &&
    notice.is_active &&
    !notice.confirmed &&
    !dismissedIds.includes(notice.notification_id) &&
    !pendingCompletion(notice, receipts);
  return (await fetchNotices(userId, headers)).find(isPending) ?? null;
}

async function fetchNotices(userId: string, headers: AuthHeaders): Promise<Announcement[]> {
  const query = { user_id: userId, limit: 10, offset: 0, t: clock.now() };
  const { payload } = await requestAnswer('/membership/notifications', { query, headers });
  return readRecords(payload.items).map(readAnnouncement);
}
