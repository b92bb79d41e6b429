/*
 * Asks the service for the two kinds of notices that the notification screen shows, and turns the
 * answers into typed items. The announcement history is a single request, while the photo notices
 * are fetched page by page and filtered here.
 */
import { type Announcement, readAnnouncement } from '@/lib/announcements/announcement';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import { firstText, readPath, readRecords, readText, readWholeNumber } from '@/lib/read';
import type { Asker } from '@/lib/resource';

/**
 * Also the step by which the photo list moves its offset; the two must stay equal, or pages would
 * overlap or leave gaps.
 */
export const PAGE_SIZE = 50;
export const HISTORY_FAILURE = 'Не удалось загрузить уведомления';
export const PHOTO_FAILURE = 'Не удалось загрузить уведомления о фотоотчётах.';

const PHOTO_EVENTS = ['coaching.photo.created', 'coaching.photo.appended'];

/**
 * Asks for the first page only, so at most the 50 notices requested.
 */
export async function fetchNoticeHistory(asker: Asker): Promise<Announcement[]> {
  const { items } = await requestJson('/membership/notifications', {
    ...asker,
    query: { user_id: asker.userId, history: true, limit: PAGE_SIZE, offset: 0, t: clock.now() },
    refusal: ({ reason, code }) => firstText(reason, code, HISTORY_FAILURE),
  });
  return readRecords(items).map(readAnnouncement);
}

/** The photo reports among one page of all in-app notices, so a page may be empty and still not the last. */
export async function fetchPhotoNotices(offset: number, asker: Asker) {
  const { items, total } = await requestJson('/notifications/me', {
    ...asker,
    query: { channel: 'in_app', limit: PAGE_SIZE, offset },
    accept: (answer) => Array.isArray(answer.items),
    refusal: () => PHOTO_FAILURE,
  });
  // hasMore counts notices before the filter. With a total of 120, offset 50 gives 100 < 120 and
  // there is more; offset 100 gives 150 and there isn't. An unreadable total counts as 0, which
  // ends the paging.
  return {
    items: readRecords(items)
      .filter((item) => PHOTO_EVENTS.includes(readText(item.event_type)))
      .map((item) => ({
        id: readText(item.notification_id),
        title: readText(item.title),
        createdAt: readText(item.created_at),
        wardId: readText(readPath(item, 'payload.ward_id')),
      })),
    hasMore: offset + PAGE_SIZE < (readWholeNumber(total) ?? 0),
  };
}
