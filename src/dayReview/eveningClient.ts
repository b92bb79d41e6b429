/*
 * Talks to the service's day review endpoints on behalf of one member. The calls for the card,
 * archive, rating and rebuild pass the JSON answer through a record reader, so callers get typed
 * records and not raw JSON. Sending the evening answers gives nothing back: a caller that wants
 * the saved state has to read the card again. Product events go past `requestJson` and check the
 * status here, and a refusal becomes a rejected promise.
 */
import type { Answer } from '@/lib/api/readAnswer';
import { memberRequest, type Sender } from '@/lib/api/memberRequest';
import { requestJson } from '@/lib/api/requestJson';
import { clock } from '@/lib/clock';
import type { DayReviewAnswers } from './answers/eveningForm';
import type { ReviewStatus } from './cardStatus';
import { type Accuracy, type DayReviewFeedbackPatch, pressId } from './feedback/feedbackChoices';
import { type DayReviewArchive, readDayReviewArchive } from './records/dayReviewArchive';
import { readDayEvidence } from './records/dayEvidence';
import {
  type DayReview,
  type DayReviewCard,
  readDayReview,
  readDayReviewCard,
  readReviewFreshness,
} from './records/dayReviewCard';
import { optional, record } from './records/shape';

/**
 * Sent as `limit` with the archive request.
 */
const ARCHIVE_DAYS = 14;
/**
 * Goes into the query of the three calls that change the review: answers, rating and rebuild.
 * Product events name their origin in the body instead, through `surface`.
 */
const FROM_SCREEN = { client: 'day_review' };

/** The member reads the service's code as it stands, or else which request was refused with which status. */
const coded =
  (label: string) =>
  ({ code, status }: Answer) =>
    code || `${label} ${status}`;

/**
 * `t` changes with the clock, so a cache that goes by the whole URL does not answer with an
 * earlier card. If the service refuses without a code, the message reads like "day review 503".
 */
export async function getDayReviewCard(sender: Sender): Promise<DayReviewCard> {
  const query = { t: clock.now() };
  return readDayReviewCard(
    await requestJson('/day-reviews/today', { ...sender, query, refusal: coded('day review') }),
  );
}

/**
 * Carries the same changing `t` as the card. No `refusal` is given here, so a refused archive does
 * not get a message from `coded`.
 */
export async function getDayReviewArchive(sender: Sender): Promise<DayReviewArchive> {
  const query = { limit: ARCHIVE_DAYS, t: clock.now() };
  return readDayReviewArchive(await requestJson('/day-reviews/archive', { ...sender, query }));
}

/** The day is the service's today at arrival. Sent again, the answers replace those before. */
export async function sendEveningAnswers(userId: string, body: DayReviewAnswers): Promise<void> {
  const request = { userId, query: FROM_SCREEN, body, refusal: coded('day review') };
  await requestJson('/day-reviews/today', request);
}

/** Gives the review with the rating in it, or null when the service only says that all is well. */
export async function sendDayReviewFeedback(
  userId: string,
  body: DayReviewFeedbackPatch,
): Promise<DayReview | null> {
  const request = { userId, query: FROM_SCREEN, body, refusal: coded('day review feedback') };
  // The rest of the answer is dropped. An answer without `review` ends as null, and the caller
  // then has to keep or reload what it shows.
  const { review } = await requestJson('/day-reviews/today/feedback', request);
  return optional(readDayReview)(review);
}

/**
 * Each of the three parts may be missing by itself, so a caller must check them one by one and not
 * take a review as proof that evidence came too.
 */
const readRebuiltReview = record({
  review: optional(readDayReview),
  evidence: optional(readDayEvidence),
  review_freshness: optional(readReviewFreshness),
});

/** `fingerprint` names the facts that the member has been told of. */
export async function rebuildDayReview(userId: string, fingerprint: string) {
  const body = { request_id: pressId('refresh'), base_evidence_fingerprint: fingerprint };
  const request = { userId, query: FROM_SCREEN, body, refusal: coded('day review refresh') };
  return readRebuiltReview(await requestJson('/day-reviews/today/refresh', request));
}

/**
 * The name is also half of the once-a-day key in `createProductEvents`: two uses of one name on
 * the same day count as one event.
 */
export type ProductEventName =
  | 'screen_opened'
  | 'review_revealed'
  | 'dossier_opened'
  | 'self_hypothesis_selected'
  | 'submit_started'
  | 'submit_succeeded'
  | 'feedback_submitted';

export interface ProductEventMetadata {
  source?: string;
  has_self_hypothesis: boolean;
  review_status: ReviewStatus;
  relation?: string;
  confidence_level?: string;
  feedback_accuracy?: Accuracy | 'none';
}

/**
 * `request_id` and `ymd` are made by the sender of the event; `createProductEvents` cuts the id to
 * 128 characters.
 */
interface DayReviewProductEvent {
  request_id: string;
  event: ProductEventName;
  ymd: string;
  metadata_json: ProductEventMetadata;
}

const SURFACE = 'day_review_screen';

export async function sendDayReviewProductEvent(userId: string, event: DayReviewProductEvent): Promise<void> {
  // `||` and not `??`, so an empty source also becomes 'day_review_screen'. The metadata is
  // copied, and the caller's object stays as it was.
  const metadata_json = { ...event.metadata_json, source: event.metadata_json.source || SURFACE };
  // `metadata_json` has to stand after the spread, or the event's own metadata would win and the
  // filled-in source would be lost.
  const body = { ...event, metadata_json, surface: SURFACE };
  // Not `requestJson`: the answer may be empty.
  const { ok, status } = await memberRequest('/day-reviews/events', { userId, body });
  // The rejection is what lets `createProductEvents` forget the key and send the event at its next
  // occurrence. Without it a 500 would count as delivered for the rest of the day.
  if (!ok) throw new Error(`day review product event ${status}`);
}
