/** Sets that the member has saved and the service has not confirmed. They wait here; nothing sends them by itself. */
import { DAY_MS } from '@/lib/clock';
import { readRecord, readRecords } from '@/lib/read';
import { createSerialQueue } from '@/lib/serialQueue';
import { createStoredRecord } from '@/lib/storedRecord';
import { cleanNumberText, MAX_SET_DRAFTS, type SetDraft } from './setDrafts';

/** By exercise key. */
type DaySets = Record<string, SetDraft[]>;

export interface MemberDay {
  userId: string;
  ymd: string;
}

const readDrafts = (stored: unknown): SetDraft[] =>
  readRecords(stored)
    .slice(0, MAX_SET_DRAFTS)
    .map((draft) => ({
      actual_reps: cleanNumberText(draft.actual_reps),
      weight_kg: cleanNumberText(draft.weight_kg),
      actual_duration_seconds: cleanNumberText(draft.actual_duration_seconds),
    }));

const days = createStoredRecord<{ exercises: DaySets }>('unsentSets', {
  version: 1,
  maxChars: 100_000,
  maxAgeMs: 21 * DAY_MS,
  maxRecords: 14,
  decode({ exercises }) {
    const entries = Object.entries(readRecord(exercises)).map(
      ([key, drafts]) => [key, readDrafts(drafts)] as const,
    );
    return { exercises: Object.fromEntries(entries.filter(([, drafts]) => drafts.length > 0)) };
  },
});

/** Dropping takes two steps, and no other exercise may be kept between them. */
const changes = createSerialQueue();

const read = async ({ userId, ymd }: MemberDay): Promise<DaySets> =>
  (await days.read(userId, ymd))?.exercises ?? {};

export const readUnsentSets = (day: MemberDay) => changes.run(() => read(day));

/** False when the phone could not store them. */
export function keepUnsentSets(
  { userId, ymd }: MemberDay,
  key: string,
  drafts: SetDraft[],
): Promise<boolean> {
  return changes.run(() =>
    days.update(userId, (stored) => ({ exercises: { ...stored?.exercises, [key]: drafts } }), ymd),
  );
}

/** Only if they are still the ones that were sent: what was typed since has not arrived. */
export function dropUnsentSets(day: MemberDay, key: string, sent: SetDraft[]): Promise<void> {
  return changes.run(async () => {
    const { [key]: kept, ...exercises } = await read(day);
    if (JSON.stringify(kept) !== JSON.stringify(readDrafts(sent))) return;
    if (Object.keys(exercises).length === 0) await days.remove(day.userId, day.ymd);
    else await days.update(day.userId, () => ({ exercises }), day.ymd);
  });
}
