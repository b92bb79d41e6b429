/**
 * Sets that were typed and that the service has not confirmed. A phone that is locked between two sets may kill the
 * app, so they are here from the first digit on. Nothing sends them by itself.
 */
import { DAY_MS } from '@/lib/clock';
import { readRecord, readRecords } from '@/lib/read';
import { createStoredRecord } from '@/lib/storedRecord';
import { cleanNumberText, isFilled, MAX_SET_DRAFTS, type SetDraft } from './setDrafts';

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
    return { exercises: Object.fromEntries(entries.filter(([, drafts]) => isFilled(drafts))) };
  },
});

export const readUnsentSets = async ({ userId, ymd }: MemberDay): Promise<DaySets> =>
  (await days.read(userId, ymd))?.exercises ?? {};

const change = ({ userId, ymd }: MemberDay, changed: (exercises: DaySets) => DaySets) =>
  days.update(userId, (stored) => ({ exercises: changed(stored?.exercises ?? {}) }), ymd);

/** False when the phone could not store them. */
export const keepUnsentSets = (day: MemberDay, key: string, drafts: SetDraft[]): Promise<boolean> =>
  change(day, (exercises) => ({ ...exercises, [key]: drafts }));

/** Only if they are still the ones that were sent: what was typed since has not arrived. */
export const dropUnsentSets = (day: MemberDay, key: string, sent: SetDraft[]): Promise<boolean> =>
  change(day, (exercises) => {
    const { [key]: kept, ...others } = exercises;
    return JSON.stringify(kept) === JSON.stringify(readDrafts(sent)) ? others : exercises;
  });
