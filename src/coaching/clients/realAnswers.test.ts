/*
 * Signs in as a ward and as a trainer, runs the clients' reads against a started service and
 * compares what they return with what the service sent. A hook records each raw reply while the
 * loop records each result, and the two lists are matched by position. A reader that drops or
 * changes a sent value makes the test fail.
 */
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import * as clients from '../transport/coachingClients';

const DAY = '2025-03-19';
const WARD = 'usr_ward';

/** What was sent, without the absent values: the records have one word of their own for each. */
const known = (reply: unknown): unknown =>
  JSON.parse(JSON.stringify(reply, (_name, value) => (value === null ? undefined : value)));

const { coachingData: data, coachingWorkspace: workspace, coachingWorkouts: workouts } = clients;
const { coachingFeedback: feedback, coachingNutrition: nutrition, coachingFinance: finance } = clients;
const { coachingReviews: reviews, coachingSchedule: schedule } = clients;

// Each row is a function because the user id is known only after sign-in, and each read is one
// too, so that none starts before the hook is in place.
test.each<[string, (userId: string) => (() => Promise<unknown>)[]]>([
  [
    'ward',
    (userId) => [
      () => data.consent(),
      () => workspace.detail(userId, DAY),
      () => workouts.workouts(DAY, userId),
      () => workouts.calendar(DAY, userId),
      () => workouts.progress(userId),
      () => feedback.read(userId, DAY),
      () => nutrition.day(DAY),
      () => nutrition.search('рис').then((items) => ({ items })),
      () => finance.share(),
      () => finance.bank(),
      () => reviews.list(userId, 'usr_trainer'),
      () => reviews.mine(userId, 'usr_trainer'),
    ],
  ],
  [
    'trainer',
    (userId) => [
      () => workspace.roster(DAY),
      () => workspace.detail(WARD, DAY),
      () => workouts.catalog('жим'),
      () => workouts.searchOwn(),
      () => workouts.groups(),
      () => workouts.templates(),
      () => finance.research(),
      () => schedule.day(userId, DAY),
      () => schedule.wards(userId),
    ],
  ],
])('whatever the service sends a %s reaches the screens', async (who, ask) => {
  const service = startService({ now: `${DAY}T09:00:00Z` });
  const { user_id: userId } = await signIn(service, who);
  const sent: unknown[] = [];
  // The clone keeps the reply as it was at this moment, whatever is done to the object later. The
  // limit of 99 lies well above the 12 and 9 reads of the rows.
  service.tamper('GET /coaching', (reply) => void sent.push(structuredClone(reply)), { times: 99 });
  const received: unknown[] = [];
  // One read at a time: run in parallel, replies could be recorded in another order than the
  // results.
  for (const read of ask(userId)) received.push(await read());
  // Extra fields in a result are allowed, but both lists must have the same length, so each read
  // has to cause exactly one recorded reply.
  expect(received).toMatchObject(sent.map(known) as object[]);
});
