/**
 * Sets that were typed and that the service has not confirmed. A phone that is locked between two sets may kill the
 * app, so they are here from the first digit on. Nothing sends them by itself.
 */
import { DAY_MS } from '@/lib/clock';
import { addDays, type LocalDay } from '@/lib/localDay';
import type { ActivityDayRouteParams } from '@/lib/plan/planRouteParams';
import { readRecord, readRecords } from '@/lib/read';
import { createStoredRecord } from '@/lib/storedRecord';
import { cleanNumberText, isFilled, MAX_SET_DRAFTS, type SetDraft } from './setDrafts';

/** By exercise key. */
type DaySets = Record<string, SetDraft[]>;

export interface MemberDay {
  userId: string;
  ymd: string;
}

interface UnsentDay {
  exercises: DaySets;
  /** Opens the day when the plan has gone on to the next week and no longer leads there. */
  address: Partial<ActivityDayRouteParams>;
}

const MAX_DAYS = 14;

const readDrafts = (stored: unknown): SetDraft[] =>
  readRecords(stored)
    .slice(0, MAX_SET_DRAFTS)
    .map((draft) => ({
      actual_reps: cleanNumberText(draft.actual_reps),
      weight_kg: cleanNumberText(draft.weight_kg),
      actual_duration_seconds: cleanNumberText(draft.actual_duration_seconds),
    }));

const days = createStoredRecord<UnsentDay>('unsentSets', {
  version: 1,
  maxChars: 100_000,
  maxAgeMs: 21 * DAY_MS,
  maxRecords: MAX_DAYS,
  decode({ exercises, address }) {
    const entries = Object.entries(readRecord(exercises)).map(
      ([key, drafts]) => [key, readDrafts(drafts)] as const,
    );
    return {
      exercises: Object.fromEntries(entries.filter(([, drafts]) => isFilled(drafts))),
      address: readRecord(address),
    };
  },
});

export const readUnsentSets = async ({ userId, ymd }: MemberDay): Promise<DaySets> =>
  (await days.read(userId, ymd))?.exercises ?? {};

/** Of the fortnight before that day, newest first. */
export async function readUnsentDaysBefore(userId: string, day: LocalDay): Promise<UnsentDay[]> {
  const before = Array.from({ length: MAX_DAYS }, (_, at) => addDays(day, -1 - at));
  const stored = await Promise.all(before.map((ymd) => days.read(userId, ymd)));
  return stored.filter((unsent) => unsent !== null);
}

const change = (
  { userId, ymd }: MemberDay,
  changed: (exercises: DaySets) => DaySets,
  address?: UnsentDay['address'],
) =>
  days.update(
    userId,
    (stored) => ({
      exercises: changed(stored?.exercises ?? {}),
      address: address ?? stored?.address ?? {},
    }),
    ymd,
  );

/** False when the phone could not store them. */
export const keepUnsentSets = (
  day: MemberDay,
  key: string,
  drafts: SetDraft[],
  address?: UnsentDay['address'],
): Promise<boolean> => change(day, (exercises) => ({ ...exercises, [key]: drafts }), address);

/** Only if they are still the ones that were sent: what was typed since has not arrived. */
export const dropUnsentSets = (day: MemberDay, key: string, sent: SetDraft[]): Promise<boolean> =>
  change(day, (exercises) => {
    const { [key]: kept, ...others } = exercises;
    return JSON.stringify(kept) === JSON.stringify(readDrafts(sent)) ? others : exercises;
  });
