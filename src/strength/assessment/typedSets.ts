/** A level check takes a quarter of an hour, most of it rest, in which the phone may close the app. */
import { DAY_MS } from '@/lib/clock';
import { readRecords, readText } from '@/lib/read';
import type { StrengthAssessment } from '@/lib/strength/strengthAssessment';
import { createTypedForm } from '@/lib/typedForm';
import { blankSets, type SetEntry } from './assessmentSets';

const form = createTypedForm<{ assessmentId: string; sets: SetEntry[] }>('levelCheckSets', {
  version: 1,
  maxChars: 10_000,
  maxAgeMs: 21 * DAY_MS,
  decode: ({ assessmentId, sets }) => ({
    assessmentId: readText(assessmentId),
    sets: readRecords(sets).map(({ weight, reps, reserve }) => ({
      weight: readText(weight),
      reps: readText(reps),
      reserve: readText(reserve),
    })),
  }),
});

/** As typed for this check before, else blank. */
export async function readTypedSets(userId: string, check: StrengthAssessment): Promise<SetEntry[]> {
  const kept = await form.read(userId);
  const typed = kept?.assessmentId === check.assessment_id ? kept.sets : [];
  return blankSets(check.required_sets).map((blank, at) => typed[at] ?? blank);
}

export const keepTypedSets = (userId: string, check: StrengthAssessment, sets: SetEntry[]) =>
  form.keep(userId, { assessmentId: check.assessment_id, sets });

export const dropTypedSets = (userId: string) => form.drop(userId);
