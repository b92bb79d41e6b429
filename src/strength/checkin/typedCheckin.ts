/** The form that is being filled in. A workout takes an hour, with looks at other screens and a locked phone. */
import { DAY_MS } from '@/lib/clock';
import { readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import type { StrengthCheckinDraft } from './checkinDraft';

interface TypedCheckin {
  key: string;
  draft: StrengthCheckinDraft;
}

const form = createTypedForm<TypedCheckin>('typedCheckin', {
  version: 1,
  maxChars: 20_000,
  // An older one may have been filled in by the plan of then.
  maxAgeMs: DAY_MS,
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

export const readTypedCheckin = (userId: string) => form.read(userId);

/** The newest form only. */
export const keepTypedCheckin = (userId: string, typed: TypedCheckin) => form.keep(userId, typed);

/** Leaves another day's form alone. */
export const dropTypedCheckin = (userId: string, key: string) =>
  form.dropIf(userId, (typed) => typed.key === key);
