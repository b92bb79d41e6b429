/*
 * Follows the review of a day through calls to the service: when it opens, how new facts make its
 * reading stale, how ratings add up, what the archive draws from past days and how a repeated
 * event is counted. Each test starts at noon with the review locked, so it must first confirm
 * dinner, move the clock to the evening or save through the control route, which skips the lock.
 * The helpers act for solo unless told otherwise.
 */
import { startService, type TestService } from '@testing/startService';

const TODAY = '2025-03-12';
const answers = {
  sleep_1_5: 4,
  mood_1_5: 4,
  energy_1_5: 4,
  hunger_1_5: 2,
  nutrition_logged_1_5: 5,
  day_control_1_5: 4,
  self_hypothesis: null,
  steps: 8200,
  target_steps: null,
  comment: '',
};

let service: TestService;
beforeEach(() => {
  // The time is faked before the service starts, since startService is given no time of its own
  // here. The text has no offset, so it means noon on the local clock, well before the review
  // opens at 20.
  jest.useFakeTimers({ now: new Date(`${TODAY}T12:00:00`) });
  service = startService();
});

const at = (hour: string, day = TODAY) => service.world.clock.set(`${day}T${hour}:00`);
const card = async (who = 'solo') => (await service.call(who, 'GET /day-reviews/today')).body;
const archive = async (who = 'solo') => (await service.call(who, 'GET /day-reviews/archive?limit=14')).body;
const save = (fields: Partial<typeof answers> = {}) =>
  service.call('solo', 'POST /day-reviews/today?client=day_review', { ...answers, ...fields });

const confirm = (meal_slot: string) =>
  service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot });

/** The dinner is confirmed, so what is added to it counts as eaten. */
function eatCake() {
  const place = { user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', meal_slot: 'dinner' };
  const cake = { food_id: 'honey_cake', name: 'Торт', grams: 120, source: 'search' };
  return service.call('solo', 'POST /nutrition/log/item', { ...place, ...cake });
}
const eatCakeAfterDinner = () => confirm('dinner').then(eatCake);

/**
 * The count runs on across tests, so every press has its own request id and none is taken for a
 * repeat of an earlier one.
 */
let pressCount = 0;
const rate = (rating: object) =>
  service.call('solo', 'POST /day-reviews/today/feedback', {
    ...rating,
    request_id: `day-review-feedback:${++pressCount}`,
  });
const refresh = (fingerprint: string) =>
  service.call('solo', 'POST /day-reviews/today/refresh', {
    request_id: `day-review-refresh:${++pressCount}`,
    base_evidence_fingerprint: fingerprint,
  });

test('answers wait for dinner or the evening; after midnight they do not land on the new day', async () => {
  expect(await save()).toMatchObject({ status: 409, body: { detail: { code: 'day_review_locked' } } });
  expect(await card()).toMatchObject({ unlocked: false, existing_review: null, review_freshness: null });

  await confirm('dinner');
  expect((await save()).status).toBe(200);
  expect(await card()).toMatchObject({
    existing_review: { ymd: TODAY, answers, evidence: { movement: { steps: 8200 } } },
    review_freshness: { needs_refresh: false },
  });
  const { checkins } = (await service.call('solo', 'GET /progress/usr_solo/checkins?limit=1')).body;
  expect(checkins).toMatchObject([{ date: TODAY, steps: 8200, adherence_1_5: 4 }]);

  // Five past midnight is before the opening hour, and both the confirmed dinner and the saved
  // answers belong to the 12th, so nothing opens the 13th.
  at('00:05', '2025-03-13');
  expect((await save()).status).toBe(409);
  expect((await card()).existing_review).toBeNull();
});

test('new facts make the reading stale until it is rebuilt from the newest of them', async () => {
  await confirm('dinner');
  await save();
  await rate({ accuracy: 'hit' });
  // Saving again brings in the new step count without leaving the reading stale. The rating given
  // before it must outlive this save and the later refresh, as the last check shows.
  await save({ steps: 12_000 });
  expect((await card()).review_freshness.needs_refresh).toBe(false);

  await eatCake();
  const { review_freshness: first } = await card();
  expect(first).toMatchObject({ needs_refresh: true, reason_codes: ['nutrition_changed'] });

  const workout = { user_id: 'usr_solo', ymd: TODAY, week_index: 2, day_index: 2, source: 'manual' };
  // The workout is logged after the first fingerprint was read, so a refresh that still names that
  // fingerprint is refused.
  await service.call('solo', 'POST /training/complete', workout);
  expect(await refresh(first.current_evidence_fingerprint)).toMatchObject({
    status: 409,
    body: { detail: { code: 'day_review_evidence_changed_retry' } },
  });

  // Reading the card again gives a fingerprint that covers both changes. The refused refresh
  // rebuilt nothing, so the cake is still listed as a reason beside the workout.
  const { review_freshness: second } = await card();
  expect(second.reason_codes).toEqual(['nutrition_changed', 'training_changed']);
  expect((await refresh(second.current_evidence_fingerprint)).body).toMatchObject({
    review: {
      answers: { steps: 12_000, review_feedback: { accuracy: 'hit' } },
      evidence: { nutrition: { fast_carb_examples: ['Торт'] }, training: { completed: true } },
    },
    review_freshness: { needs_refresh: false },
  });
});

test('accuracy, tone and depth are kept side by side; a new accuracy drops the old reason', async () => {
  // It is noon and no answers are saved yet, so there is no review to rate.
  expect((await rate({ accuracy: 'hit' })).body.detail.code).toBe('day_review_missing');
  at('20:00');
  await save();
  await rate({ accuracy: 'miss', reason_code: 'data_gap' });
  await rate({ depth: 'deeper' });
  // Neither the depth nor the tone press names an accuracy, so the miss and its reason must still
  // be there after both.
  const { review } = (await rate({ tone: 'softer' })).body;
  expect(review.answers.review_feedback).toEqual({
    accuracy: 'miss',
    reason_code: 'data_gap',
    reason_label: 'Мало данных',
    depth: 'deeper',
    tone: 'softer',
    last_value: 'too_hard',
    value: 'too_hard',
  });
  expect(review.narrative.voice_profile.calibration_directive).toMatchObject({ reason_label: 'Мало данных' });

  // This accuracy comes without a reason. The exact match below fails if the old reason code or
  // label is left over, while depth and tone have to stay.
  await rate({ accuracy: 'partial' });
  const [{ review_feedback }] = (await archive()).items;
  const latest = { last_value: 'partial', value: 'partial' };
  expect(review_feedback).toEqual({ accuracy: 'partial', depth: 'deeper', tone: 'softer', ...latest });
});

// The first two rows eat the same cake and differ only in the sleep mark, so a short sleep takes
// precedence over sweets when the day is named. The last two have only lunch confirmed, or nothing
// at all.
test.each([
  ['День после короткого сна', { sleep_1_5: 1 }, eatCakeAfterDinner],
  ['День со сладким', {}, eatCakeAfterDinner],
  ['День с пропуском в еде', {}, () => confirm('lunch')],
  ['День без записей о еде', {}, () => null],
])('%s is called so', async (dayType, marks, live) => {
  await live();
  // Opens the day for the rows in which dinner is not confirmed; without it their save would be
  // refused.
  at('20:00');
  await save(marks);
  const [today] = (await archive()).items;
  expect(today).toMatchObject({ ymd: TODAY, day_type: dayType });
  // The archive and the card build the reading separately, each from the days before this one, and
  // must come to the same headline.
  expect((await card()).existing_review.narrative.headline).toBe(today.headline);
});

test("solo's archive has something for every panel, and names only days that it holds", async () => {
  const { items, brief } = await archive();
  const days = items.map(({ ymd }: { ymd: string }) => ymd);
  // One comparison checks two rules: no day comes twice, and the newest is first.
  expect(days).toEqual([...new Set<string>(days)].sort().reverse());
  expect(days).toHaveLength(14);

  // Matches an array with at least one element that is neither null nor undefined, so an empty
  // panel fails.
  const filled = expect.arrayContaining([expect.anything()]);
  expect(brief).toMatchObject({
    user_profile: { evidence: filled, condition_lenses: filled, counterexamples: filled, strengths: filled },
    pattern_memory: {
      cards: expect.arrayContaining([expect.objectContaining({ breaks: filled, helps: filled })]),
    },
    condition_comparisons: filled,
    signals: filled,
    weekly_experiment: { checklist: filled },
  });
  const groups = [
    ...brief.clusters,
    ...brief.pattern_memory.cards,
    ...brief.condition_comparisons,
    ...brief.user_profile.condition_lenses,
  ];
  // A count must agree with the days it lists, and those days must be among the 14 in the same
  // answer, so that the app can open each of them.
  for (const group of groups) {
    expect(group.count).toBe(group.days.length);
    expect(days).toEqual(expect.arrayContaining(group.days));
  }
});

test('who has no plan can review the day as well, and has no patterns before the third', async () => {
  for (const day of ['2025-03-10', '2025-03-11']) {
    await service.control('POST /__control/evening', { email: 'guest', ymd: day });
  }
  // The exact match also says that two reviewed days bring no brief at all.
  expect(await archive('guest')).toEqual({ items: [expect.anything(), expect.anything()] });
  // Without a ymd the control route takes today. This is the third evening with the same plain
  // answers, and all three fall into one cluster.
  await service.control('POST /__control/evening', { email: 'guest' });
  expect((await archive('guest')).brief.clusters).toMatchObject([{ count: 3 }]);
  expect((await card('guest')).existing_review.narrative.headline).toBeTruthy();
});

test('a product event that comes again, from a later state of the card, counts once', async () => {
  const send = (review_status: string) =>
    service.call('solo', 'POST /day-reviews/events', {
      request_id: `dr-1:${TODAY}:screen_opened:screen_opened`,
      event: 'screen_opened',
      ymd: TODAY,
      surface: 'day_review_screen',
      metadata_json: { source: 'day_review_screen', has_self_hypothesis: false, review_status },
    });
  // Both sendings have the same request id and differ only in review_status. The second gets 200
  // but is not stored, so the status that stays is locked.
  await send('locked');
  expect((await send('ready')).status).toBe(200);
  const { day_review_events: events } = (await service.control('GET /__control/world?email=solo')) as {
    day_review_events: object[];
  };
  expect(events).toMatchObject([{ metadata_json: { review_status: 'locked' } }]);
});
