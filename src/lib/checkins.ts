import { memberRequest } from './api/memberRequest';
import { pathSegment } from './api/pathSegment';
import { type JsonRecord, readRecord, readRecords, readText } from './read';

/** As the service sent it: `date`, `kind` ("daily" or "weekly") and what was answered. */
export type Checkin = JsonRecord;

/** Newest first; null when the service refuses. Fails on the network and on a body that is not JSON. */
export async function getLatestCheckins(userId: string): Promise<Checkin[] | null> {
  const path = `/progress/${pathSegment(userId)}/checkins`;
  const response = await memberRequest(path, { userId, query: { limit: 20 } });
  if (!response.ok) return null;
  const { checkins } = readRecord(await response.json());
  return readRecords(checkins).sort((a, b) => readText(b.date).localeCompare(readText(a.date)));
}
