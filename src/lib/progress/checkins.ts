import { pathSegment } from '../api/pathSegment';
import { requestAnswer } from '../api/requestJson';
import { type JsonRecord, readRecords, readText } from '../read';
import type { Asker } from '../resource';

/** As the service sent it: `date`, `kind` ("daily" or "weekly") and what was answered. */
export type Checkin = JsonRecord;

export interface Checkins {
  /** The newest 20, the newest first. */
  latest: Checkin[];
  /** Those of the present plan, if the service tells them apart. */
  ofPlan: Checkin[] | null;
}

/** Null when the service refuses. Fails on the network and on a body that is not JSON. */
export async function getCheckins({ userId, signal }: Asker): Promise<Checkins | null> {
  const path = `/progress/${pathSegment(userId)}/checkins`;
  const { ok, payload } = await requestAnswer(path, { userId, signal, query: { limit: 20 } });
  if (!ok) return null;
  return {
    latest: readRecords(payload.checkins).sort((a, b) => readText(b.date).localeCompare(readText(a.date))),
    ofPlan: Array.isArray(payload.active_checkins) ? readRecords(payload.active_checkins) : null,
  };
}

export async function getLatestCheckins(userId: string): Promise<Checkin[] | null> {
  return (await getCheckins({ userId }))?.latest ?? null;
}
