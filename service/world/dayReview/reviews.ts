import type { LocalDay } from '@/lib/localDay';
import { eveningsOf, type EveningAnswers } from '../evenings';
import { memberPart, type Member } from '../member';
import { seededDays } from '../seededDays';
import { changesBetween, dayEvidence, evidenceFingerprint, missingMeals, type DayEvidence } from './evidence';
import { ratedWith, type Feedback, type Rating } from './ratings';

/** The facts as they were when the day was read, and what the member thinks of the reading. */
interface Reading {
  evidence: DayEvidence;
  missingMeals: string[];
  feedback?: Feedback;
}

export interface ReviewedDay extends Reading {
  day: LocalDay;
  answers: EveningAnswers;
}

const readingsOf = memberPart('dayReadings', () => new Map<LocalDay, Reading>());

/** Reads the day anew from the facts as they are now. The rating stays. */
export function rebuildReading(member: Member, day: LocalDay): Reading {
  const reading: Reading = {
    evidence: dayEvidence(member, day),
    missingMeals: missingMeals(member, day),
    feedback: readingsOf(member).get(day)?.feedback,
  };
  readingsOf(member).set(day, reading);
  return reading;
}

/** An evening from before the world began is read when it is first asked for. */
function seededReading(member: Member, day: LocalDay): Reading {
  const reading = rebuildReading(member, day);
  const seeded = seededDays(member).find((each) => each.day === day);
  for (const rating of seeded?.ratings ?? []) reading.feedback = ratedWith(reading.feedback, rating);
  return reading;
}

export function saveEvening(member: Member, day: LocalDay, answers: EveningAnswers) {
  eveningsOf(member).set(day, answers);
  rebuildReading(member, day);
}

export function reviewedDay(member: Member, day: LocalDay): ReviewedDay | null {
  const answers = eveningsOf(member).get(day);
  if (!answers) return null;
  return { day, answers, ...(readingsOf(member).get(day) ?? seededReading(member, day)) };
}

/** Newest first. */
export function reviewedDays(member: Member, limit: number): ReviewedDay[] {
  const days = [...eveningsOf(member).keys()].sort().reverse().slice(0, limit);
  return days.flatMap((day) => reviewedDay(member, day) ?? []);
}

export function rateReading(member: Member, day: LocalDay, rating: Rating) {
  const reading = readingsOf(member).get(day) ?? seededReading(member, day);
  reading.feedback = ratedWith(reading.feedback, rating);
}

/** Whether the reading still rests on the facts as they are. */
export function freshness(member: Member, { day, evidence }: ReviewedDay) {
  const current = dayEvidence(member, day);
  const changes = changesBetween(evidence, current);
  return {
    needs_refresh: changes.length > 0,
    current_evidence_fingerprint: evidenceFingerprint(current),
    reason_codes: changes,
  };
}
