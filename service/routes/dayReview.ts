/*
 * Serves the evening review of a day: the card, the saving of answers, ratings, refreshes, the
 * archive and product events. Reviews are kept under a member and a day by the dayReview
 * functions; only the event list is held here. Routes that change a review write first and then
 * read it again, so the answer shows what was stored. Rating and refreshing need a saved review of
 * today and run inside once under their request id, while saving has no such id and simply writes
 * again.
 */
import { z } from 'zod';
import { readLocalDay, type LocalDay } from '@/lib/localDay';
import { refusal } from '../frame/answer';
import { DONE } from '../frame/controls';
import { iso, requestId, text, wholeText, ymd } from '../frame/fields';
import { once } from '../frame/once';
import { openRoute, route, type Area } from '../frame/route';
import { memberByEmail } from '../world/accounts';
import { archiveBrief } from '../world/dayReview/brief';
import { dayEvidence } from '../world/dayReview/evidence';
import { REASON_LABELS, type MissReason } from '../world/dayReview/ratings';
import { archiveItem, narrativeOf } from '../world/dayReview/reading';
import {
  freshness,
  rateReading,
  rebuildReading,
  reviewedDay,
  reviewedDays,
  saveEvening,
  type ReviewedDay,
} from '../world/dayReview/reviews';
import { eveningAnswersSchema, eveningsOf, PLAIN_ANSWERS } from '../world/evenings';
import { dayLogsOf } from '../world/foodLog';
import { memberPart, type Member } from '../world/member';

const OPEN_HOUR = 20;
/** Readings look back as far as the archive that the app shows. */
const DAYS_TO_COMPARE = 14;

/** Says which part of the app is asking. */
const client = { client: text.optional() };

/**
 * Any one of three things opens a day: the hour, answers already saved for it, or its last meal
 * being confirmed. Saved answers thus keep a day open whatever the hour. Hour 20 is open and 19 is
 * not, and a day without a food log counts as not confirmed.
 */
function isOpen(member: Member, day: LocalDay, hour: number): boolean {
  return (
    hour >= OPEN_HOUR ||
    eveningsOf(member).has(day) ||
    Boolean(dayLogsOf(member).get(day)?.lastMealWasConfirmed)
  );
}

/**
 * Asks for all days and cuts after the filter; a limit set at once could be used up by days later
 * than this one. The cut keeps the newest 14 because reviewedDays lists the newest first. The day
 * itself is left out.
 */
const earlierThan = (member: Member, day: LocalDay) =>
  reviewedDays(member, Infinity)
    .filter((other) => other.day < day)
    .slice(0, DAYS_TO_COMPARE);

function reviewRecord(member: Member, review: ReviewedDay) {
  // Feedback is kept apart from the answers and joins them only here, as review_feedback, so
  // saving new answers need not carry it along.
  const { day, answers, evidence, feedback } = review;
  return {
    ymd: day,
    answers: { ...answers, review_feedback: feedback },
    evidence,
    narrative: narrativeOf(review, earlierThan(member, day)),
  };
}

/**
 * Throws when today has no review, so callers use the result without a check of their own.
 */
function todaysReview(member: Member): ReviewedDay {
  const review = reviewedDay(member, member.world.clock.today());
  if (!review) throw refusal(409, 'day_review_missing');
  return review;
}

const readToday = route(
  'GET /day-reviews/today',
  { query: { ...client, now_iso: iso.optional(), timezone_name: text.optional() } },
  ({ world, member, query: { now_iso: moment } }) => {
    // The moment to judge comes with the phone's offset, so its text is the phone's wall clock.
    const day = readLocalDay(moment) ?? world.clock.today();
    // Characters 11 and 12 hold the hour: 2025-03-12T20:05:00+03:00 gives 20. Parsing the moment
    // and asking for its hours would give the hour in the zone of the server's process instead.
    // Without a moment, the service's clock decides.
    const hour = moment ? Number(moment.slice(11, 13)) : new Date(world.clock.now()).getHours();
    // A card may be read before there is a review. The empty value then passes through to both
    // review fields below, where todaysReview would refuse the request.
    const review = reviewedDay(member, day);
    return {
      ymd: day,
      unlocked: isOpen(member, day, hour),
      open_hour: OPEN_HOUR,
      evidence: dayEvidence(member, day),
      existing_review: review && reviewRecord(member, review),
      review_freshness: review && freshness(member, review),
      experience: { variant: 'self_hypothesis' },
    };
  },
);

/** The answers name no day. Sent after midnight, they meet the locked card of the new day. */
const saveToday = route(
  'POST /day-reviews/today',
  { query: client, body: eveningAnswersSchema },
  ({ world, member, body }) => {
    // Day and hour both come from the service's clock, and the request has no field for a moment
    // of its own.
    const today = world.clock.today();
    if (!isOpen(member, today, new Date(world.clock.now()).getHours()))
      throw refusal(409, 'day_review_locked');
    saveEvening(member, today, body);
    return { review: reviewRecord(member, todaysReview(member)) };
  },
);

/**
 * One request rates one thing. The objects are strict, so depth and tone sent together fit none of
 * the three, and a reason is accepted only beside an accuracy.
 */
const ratingSchema = z.union([
  z.strictObject({
    request_id: requestId,
    accuracy: z.enum(['hit', 'partial', 'miss']),
    reason_code: z.enum(Object.keys(REASON_LABELS) as MissReason[]).optional(),
  }),
  z.strictObject({ request_id: requestId, depth: z.literal('deeper') }),
  z.strictObject({ request_id: requestId, tone: z.enum(['softer', 'harder', 'sport', 'calm']) }),
]);

const rateToday = route(
  'POST /day-reviews/today/feedback',
  { query: client, body: ratingSchema },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      const { request_id: _id, ...rating } = body;
      // The day is worked out before rateReading is entered, so a missing review is refused with
      // nothing written. The review is then read again to include the new rating.
      rateReading(member, todaysReview(member).day, rating);
      return { review: reviewRecord(member, todaysReview(member)) };
    }),
);

const refreshToday = route(
  'POST /day-reviews/today/refresh',
  { query: client, body: z.strictObject({ request_id: requestId, base_evidence_fingerprint: text }) },
  ({ member, body }) =>
    once(member, body.request_id, body, () => {
      const outdated = todaysReview(member);
      const { current_evidence_fingerprint: current } = freshness(member, outdated);
      // The phone names the facts it last saw. If they have changed since, nothing is rebuilt and
      // the phone has to read the card again for the current fingerprint.
      if (body.base_evidence_fingerprint !== current) throw refusal(409, 'day_review_evidence_changed_retry');
      rebuildReading(member, outdated.day);
      // The review read above dates from before the rebuild, so the answer and its freshness need
      // a new one.
      const review = todaysReview(member);
      return {
        review: reviewRecord(member, review),
        evidence: review.evidence,
        review_freshness: freshness(member, review),
      };
    }),
);

const readArchive = route(
  'GET /day-reviews/archive',
  { query: { ...client, limit: wholeText(1, 100) } },
  ({ member, query }) => {
    // Reads 14 days more than it lists, so that the oldest listed day still has earlier ones to be
    // compared with: a limit of 14 reads up to 28, and the last item is compared with days 14 to
    // 27, counted from 0. The brief gets the listed days alone and so names no day outside the
    // answer.
    const all = reviewedDays(member, query.limit + DAYS_TO_COMPARE);
    const days = all.slice(0, query.limit);
    return {
      items: days.map((day, index) => archiveItem(day, all.slice(index + 1, index + 1 + DAYS_TO_COMPARE))),
      brief: archiveBrief(days),
    };
  },
);

const eventSchema = z.strictObject({
  request_id: requestId,
  event: z.enum([
    'screen_opened',
    'review_revealed',
    'dossier_opened',
    'self_hypothesis_selected',
    'submit_started',
    'submit_succeeded',
    'feedback_submitted',
  ]),
  ymd,
  surface: z.literal('day_review_screen'),
  metadata_json: z.strictObject({
    source: text,
    has_self_hypothesis: z.boolean(),
    review_status: z.enum(['locked', 'ready', 'submitted', 'stale']),
    relation: text.optional(),
    confidence_level: text.optional(),
    feedback_accuracy: z.enum(['hit', 'partial', 'miss', 'none']).optional(),
  }),
});

const eventsOf = memberPart('dayReviewEvents', (): z.output<typeof eventSchema>[] => []);

/** One that comes again may tell of a later state of the card: it counts as it came first. */
const recordEvent = route('POST /day-reviews/events', { body: eventSchema }, ({ member, body }) =>
  once(member, body.request_id, body.event, () => {
    eventsOf(member).push(body);
    return DONE;
  }),
);

const saveElsewhere = openRoute(
  'POST /__control/evening',
  { body: eveningAnswersSchema.partial().extend({ email: text, ymd: ymd.optional() }) },
  ({ world, body: { email, ymd: day = world.clock.today(), ...answers } }) => {
    // There is no check that the day is open, so past days and a locked today can be filled.
    // Answers that were sent win over the plain ones because they are spread last.
    saveEvening(memberByEmail(world, email), day, { ...PLAIN_ANSWERS, ...answers });
    return DONE;
  },
);

export const dayReviewArea: Area = {
  routes: [readToday, saveToday, rateToday, refreshToday, readArchive, recordEvent],
  controls: [saveElsewhere],
  // The evenings become a plain object because JSON would write a Map as an empty one.
  describe: (member) => ({
    evenings: Object.fromEntries(eveningsOf(member)),
    day_review_events: eventsOf(member),
  }),
};
