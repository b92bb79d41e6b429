/** The forms that are being filled in. A workout takes an hour, with looks at other screens and a locked phone. */
import { DAY_MS } from '@/lib/clock';
import { addDays, localToday } from '@/lib/localDay';
import { readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import type { StrengthCheckinDraft } from './checkinDraft';

interface TypedCheckin {
  key: string;
  draft: StrengthCheckinDraft;
}

const MAX_DAYS = 14;

const form = createTypedForm<TypedCheckin>('typedCheckin', {
  version: 1,
  maxChars: 20_000,
  // An older one may have been filled in by the plan of then.
  maxAgeMs: DAY_MS,
  maxRecords: MAX_DAYS,
  decode({ key, draft }) {
    if (!key) return null;
    const { done, body_weight, reserve, note, set_results } = readRecord(draft);
    return {
      key: readText(key),
      draft: {
        done: done === 'done' || done === 'failed' ? done : '',
        body_weight: readText(body_weight),
        reserve: readText(reserve),
        note: readText(note),
        saved: false,
        set_results: readRecords(set_results).map((set, at) => ({
          set_number: readLenientNumber(set.set_number) || at + 1,
          planned_weight_kg: readLenientNumber(set.planned_weight_kg),
          planned_extra_weight_kg: readLenientNumber(set.planned_extra_weight_kg),
          planned_reps: readLenientNumber(set.planned_reps),
          planned_load_label: readText(set.planned_load_label),
          actual_weight: readText(set.actual_weight),
          actual_extra_weight: readText(set.actual_extra_weight),
          actual_reps: readText(set.actual_reps),
        })),
      },
    };
  },
});

/** Of the last fortnight: a plan that couldn't be refreshed offers no older days. */
export async function readTypedCheckins(userId: string): Promise<TypedCheckin[]> {
  const days = Array.from({ length: MAX_DAYS }, (_, back) => addDays(localToday(), -back));
  const stored = await Promise.all(days.map((ymd) => form.read(userId, ymd)));
  return stored.filter((typed) => typed !== null);
}

/** The day's newest form only. */
export const keepTypedCheckin = (userId: string, ymd: string, typed: TypedCheckin) =>
  form.keep(userId, typed, ymd);

/** Leaves the day's form for another exercise alone. */
export const dropTypedCheckin = (userId: string, ymd: string, key: string) =>
  form.dropIf(userId, (typed) => typed.key === key, ymd);
