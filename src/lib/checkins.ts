import { pathSegment } from './api/pathSegment';
import { requestAnswer } from './api/requestJson';
import { type JsonRecord, readRecords, readText } from './read';

/** As the service sent it: `date`, `kind` ("daily" or "weekly") and what was answered. */
export type Checkin = JsonRecord;

/** Newest first; null when the service refuses. Fails on the network and on a body that is not JSON. */
export async function getLatestCheckins(userId: string): Promise<Checkin[] | null> {
  const path = `/progress/${pathSegment(userId)}/checkins`;
  const { ok, payload } = await requestAnswer(path, { userId, query: { limit: 20 } });
  if (!ok) return null;
  return readRecords(payload.checkins).sort((a, b) => readText(b.date).localeCompare(readText(a.date)));
}
