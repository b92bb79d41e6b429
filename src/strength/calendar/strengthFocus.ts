import { isRecord, type JsonRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';

export interface PlannedSet {
  set_number: number;
  weight_kg: number | null;
  extra_weight_kg: number | null;
  reps: number | null;
  load_label: string;
  label: string;
}

/** The plan's strength task of one day. A text that the plan doesn't give is empty. */
export type StrengthFocus = ReturnType<typeof focusOf>;

export const readStrengthFocus = (value: unknown) => (isRecord(value) ? focusOf(value) : null);

export function focusOf(focus: JsonRecord) {
  const preview = readRecord(focus.preview);
  return {
    enabled: Boolean(focus.enabled),
    exercise_id: readText(focus.exercise_id),
    exercise_title: readText(focus.exercise_title),
    day_type: readText(focus.day_type),
    day_type_label: readText(focus.day_type_label),
    work_sets: readSets(focus.work_sets),
    warmup_sets: readSets(focus.warmup_sets),
    preview: { today_label: readText(preview.today_label), sets_label: readText(preview.sets_label) },
    load_help: readText(focus.load_help),
    purpose_text: readText(focus.purpose_text),
    hint_text: readText(focus.hint_text),
    safety_text: readText(focus.safety_text),
    /** These two are a number or any wording: see `parseRestSeconds`. */
    rest_seconds: focus.rest_seconds,
    rest: (focus.rest ?? focus.rest_label ?? focus.rest_text ?? preview.rest) as unknown,
    progress_interpretation: isRecord(focus.progress_interpretation) ? focus.progress_interpretation : null,
  };
}

function readSets(value: unknown): PlannedSet[] {
  return readRecords(value).map((set, at) => ({
    set_number: readLenientNumber(set.set_number) || at + 1,
    weight_kg: readLenientNumber(set.weight_kg),
    extra_weight_kg: readLenientNumber(set.extra_weight_kg),
    reps: readLenientNumber(set.reps),
    load_label: readText(set.load_label),
    label: readText(set.label),
  }));
}

/** Whether the day has a result to record. */
export const isWorkStrengthDay = (focus: StrengthFocus | null) =>
  !!focus?.enabled && !['recovery', 'none'].includes(focus.day_type.toLowerCase());

export const humanizeStrengthCopy = (text: string) =>
  text.replace(/\bbenchmark\b/gi, 'подтверждённый уровень').trim();
