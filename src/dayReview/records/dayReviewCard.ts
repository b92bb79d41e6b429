import { readLocalDay } from '@/lib/localDay';
import { readText, readTexts } from '@/lib/read';
import { readDayEvidence } from './dayEvidence';
import { readDayReviewNarrative } from './dayReviewNarrative';
import { number, optional, record, yes } from './shape';
import { readStoredAnswers } from './storedAnswers';

const readDay = (value: unknown) => readLocalDay(value) ?? '';

/** A saved evening with the reading that the service made of it. */
export type DayReview = ReturnType<typeof readDayReview>;

export const readDayReview = record({
  ymd: readDay,
  answers: optional(readStoredAnswers),
  /** The facts as they were when the reading was built. */
  evidence: optional(readDayEvidence),
  narrative: optional(readDayReviewNarrative),
});

/** Whether the reading still fits the day. */
export const readReviewFreshness = record({
  needs_refresh: yes,
  refresh_available: (value: unknown) => value !== false,
  /** Names the facts as they are now. Empty when the service does not say. */
  current_evidence_fingerprint: readText,
  reason_codes: readTexts,
});

/** Today's evening card. */
export type DayReviewCard = ReturnType<typeof readDayReviewCard>;

export const readDayReviewCard = record({
  ymd: readDay,
  unlocked: yes,
  /** The hour from which the card is open in any case. */
  open_hour: number,
  existing_review: optional(readDayReview),
  review_freshness: optional(readReviewFreshness),
  /** The facts as they are now. */
  evidence: optional(readDayEvidence),
  /** Stands in while there is no stored reading. */
  preview_narrative: optional(readDayReviewNarrative),
  experience: record({ variant: readText }),
});
