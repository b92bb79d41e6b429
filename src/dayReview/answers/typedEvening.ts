/** The form while it is being filled in: between two questions the phone may ring, and the app be closed. */
import { DAY_MS } from '@/lib/clock';
import { type LocalDay, readLocalDay } from '@/lib/localDay';
import { createStoredRecord } from '@/lib/storedRecord';
import { readStoredAnswers } from '../records/storedAnswers';
import { type DayReviewAnswers, savedAnswersFromReview } from './eveningForm';

interface TypedEvening {
  /** The phone's date when the form was begun. */
  day: LocalDay;
  answers: DayReviewAnswers;
}

const record = createStoredRecord<TypedEvening>('typedEvening', {
  version: 1,
  maxChars: 50_000,
  maxAgeMs: DAY_MS,
  decode({ day, answers }) {
    const localDay = readLocalDay(day);
    return localDay && { day: localDay, answers: savedAnswersFromReview(readStoredAnswers(answers)) };
  },
});

export const keepTypedEvening = (userId: string, typed: TypedEvening) => record.update(userId, () => typed);

export const dropTypedEvening = (userId: string) => record.remove(userId);

/** Null when nothing was typed on that day. */
export async function readTypedEvening(userId: string, day: LocalDay): Promise<DayReviewAnswers | null> {
  const typed = await record.read(userId);
  return typed?.day === day ? typed.answers : null;
}
