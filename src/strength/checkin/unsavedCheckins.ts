/**
 * Results that the service lacks, as they were typed: a workout takes an hour, with looks at other screens and a locked
 * phone. Nothing sends them by itself.
 */
import { DAY_MS } from '@/lib/clock';
import { addDays, localToday } from '@/lib/localDay';
import { isRecord, type JsonRecord, readLenientNumber, readRecord, readRecords, readText } from '@/lib/read';
import { createStoredRecord } from '@/lib/storedRecord';
import { readCheckin, type StrengthCheckin } from '@/lib/strength/checkinsClient';
import { draftOfSaved, type StrengthCheckinDraft } from './checkinDraft';

export interface UnsavedCheckin {
  /** The day and its task, since the calendar may have gone on to another week. */
  about: StrengthCheckin;
  planStartYmd: string | null;
  draft: StrengthCheckinDraft;
  /** The form as it was before the first change. */
  opened: StrengthCheckinDraft;
  /** A save was tried. */
  isSubmitted: boolean;
  /** The day's result was saved elsewhere after the form had been begun. */
  isOverOther: boolean;
  /** The phone could not store it. */
  isInMemoryOnly?: boolean;
}

const MAX_DAYS = 21;
const MAX_AGE_MS = MAX_DAYS * DAY_MS;

/** One form for each exercise: the goal may change in the course of a day. */
const days = createStoredRecord<{ forms: UnsavedCheckin[] }>('typedCheckin', {
  version: 1,
  maxChars: 30_000,
  maxAgeMs: MAX_AGE_MS,
  maxRecords: MAX_DAYS,
  // Formerly a day had one form.
  decode: (stored) => ({ forms: (stored.forms ? readRecords(stored.forms) : [stored]).map(readForm) }),
});

function readForm(stored: JsonRecord): UnsavedCheckin {
  const { key, about, planStartYmd, isSubmitted, isOverOther } = stored;
  const draft = readDraft(stored.draft);
  // Formerly the key alone told what a form is about.
  const [exercise_id, day_ymd] = readText(key).split(':');
  return {
    about: readCheckin(isRecord(about) ? about : { exercise_id, day_ymd, sets: draft.set_results }),
    planStartYmd: readText(planStartYmd) || null,
    draft,
    opened: readDraft(stored.opened),
    isSubmitted: isSubmitted === true,
    isOverOther: isOverOther === true,
  };
}

/** Where results that had been submitted used to wait. */
const former = createStoredRecord<{ reports: StrengthCheckin[] }>('unsentCheckins', {
  version: 1,
  maxChars: 100_000,
  maxAgeMs: MAX_AGE_MS,
  decode: ({ reports }) => ({ reports: readRecords(reports).map(readCheckin) }),
});

function readDraft(stored: unknown): StrengthCheckinDraft {
  const { done, body_weight, reserve, note, set_results } = readRecord(stored);
  return {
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
  };
}

async function takeFormer(userId: string) {
  const { reports = [] } = (await former.read(userId)) ?? {};
  const taken = reports.map((about) => {
    const draft = { ...draftOfSaved(about), saved: false };
    const opened = readDraft({});
    const submitted = { about, planStartYmd: null, draft, opened, isSubmitted: true, isOverOther: false };
    return days.update(userId, (stored) => stored ?? { forms: [submitted] }, about.day_ymd);
  });
  if (taken.length > 0 && (await Promise.all(taken)).every(Boolean)) await former.remove(userId);
}

export async function readUnsavedCheckins(userId: string): Promise<UnsavedCheckin[]> {
  await takeFormer(userId);
  const ymds = Array.from({ length: MAX_DAYS }, (_, back) => addDays(localToday(), -back));
  const stored = await Promise.all(ymds.map((ymd) => days.read(userId, ymd)));
  return stored.flatMap((day) => day?.forms ?? []);
}

/** Replaces the day's form for the same exercise by those given, by none to drop it. False when that failed. */
function replaceForm(
  userId: string,
  { day_ymd, exercise_id }: StrengthCheckin,
  ...replacement: UnsavedCheckin[]
) {
  const change = (stored: { forms: UnsavedCheckin[] } | null) => {
    const others = stored?.forms.filter(({ about }) => about.exercise_id !== exercise_id) ?? [];
    const forms = [...others, ...replacement];
    return forms.length > 0 ? { forms } : null;
  };
  return days.update(userId, change, day_ymd);
}

/** False when the phone could not store it. */
export const keepUnsavedCheckin = (userId: string, unsaved: UnsavedCheckin) =>
  replaceForm(userId, unsaved.about, unsaved);

export const dropUnsavedCheckin = (userId: string, about: StrengthCheckin) => replaceForm(userId, about);
