/*
 * Drives the evening store against a test service, from signing in to the requests it sends. The
 * tests move the phone's clock, and set the service's own where the two must disagree about the
 * day. Faults make a request fail, and holds keep an answer back until the test releases it, which
 * puts overlapping loads and writes in a fixed order. Results are read from the store's state, the
 * alerts shown and the requests received. Taking the alerts also empties them, so a later check
 * sees just the new ones.
 */
import {
  progressSnapshotFocusAction,
  readProgressSnapshot,
  writeProgressSnapshot,
} from '@/lib/progress/progressSnapshotStore';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { takeAlerts } from '@testing/alerts';
import { cardStatusOf } from './cardStatus';
import { createDayReview, type DayReviewStore } from './createDayReview';

const TODAY = '2025-03-12';
const MARKS = {
  sleep_1_5: 4,
  mood_1_5: 4,
  energy_1_5: 3,
  hunger_1_5: 2,
  nutrition_logged_1_5: 5,
  day_control_1_5: 4,
};
const SAVE = 'POST /day-reviews/today?';
const CARD = 'GET /day-reviews/today';

let service: TestService;
beforeEach(() => {
  // Starts at noon. Fake time keeps running along with real time, so code that waits on a timer
  // does not hang.
  jest.useFakeTimers({ now: new Date(`${TODAY}T12:00:00`), advanceTimers: true });
  service = startService();
});

/**
 * Without a zone in the text this is the phone's local time.
 */
const at = (time: string, day = TODAY) => jest.setSystemTime(new Date(`${day}T${time}:00`));

const confirm = (meal_slot: string) =>
  service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot });

/** On the evening screen, with the card open. */
async function openInTheEvening(who = 'solo') {
  // Signs in at noon and opens the screen at nine, when the card can be answered.
  await signIn(service, who);
  at('21:00');
  const review = createDayReview();
  await review.open();
  return review;
}

async function openSaved() {
  const review = await openInTheEvening();
  review.change(MARKS);
  await review.submit();
  return review;
}

const statusOf = (review: DayReviewStore) => cardStatusOf(review.get().card).status;

const eventsSent = () =>
  service.requests('POST /day-reviews/events').map(({ body }) => (body as { event: string }).event);

test('a card that was locked at noon can be answered as soon as dinner is confirmed', async () => {
  await signIn(service);
  const review = createDayReview();
  await review.open();
  expect(statusOf(review)).toBe('locked');
  // A locked card still brings the archive, and ends the loading.
  expect(review.get()).toMatchObject({ loading: false, archive: { items: expect.any(Array) } });

  at('18:10');
  await confirm('dinner');
  await review.open();
  expect(statusOf(review)).toBe('ready');

  review.openPanel('answers');
  review.change(MARKS);
  review.setNumberAnswer('steps', '8 200 шагов');
  // Not awaited yet, so that the next change falls into the save and has to be ignored.
  const saving = review.submit();
  review.change({ mood_1_5: 1 });
  expect(review.get().answers.mood_1_5).toBe(MARKS.mood_1_5);
  await saving;
  expect(review.get()).toMatchObject({ panel: null, submitting: false });
  expect(statusOf(review)).toBe('submitted');
  expect(cardStatusOf(review.get().card).savedAnswers).toMatchObject({ ...MARKS, steps: 8200 });
  // The archive was loaded again after the save, so today is its first entry.
  expect(review.get().archive.items[0]?.ymd).toBe(TODAY);
});

test('a first load that fails is told once, and made good without a word at the next look', async () => {
  await signIn(service);
  service.fault(CARD, { status: 500, code: 'card_unavailable' });
  const review = createDayReview();
  await review.open();
  expect(takeAlerts()).toEqual(['Карта дня: card_unavailable']);
  expect(review.get()).toMatchObject({ loading: false, card: null });

  // The second failure is silent, because the first attempt has already ended the initial loading.
  // The open after it succeeds.
  service.fault(CARD, { status: 500 });
  await review.open();
  await review.open();
  expect(takeAlerts()).toEqual([]);
  expect(review.get().card?.ymd).toBe(TODAY);
});

test('the next member finds neither the answers nor the archive of the one before', async () => {
  const review = await openInTheEvening();
  review.change({ ...MARKS, comment: 'Личное' });
  review.openArchiveDay(review.get().archive.items[0]!.ymd);
  // Holds the first member's archive answer until the second has signed in. It then arrives late
  // and must not be shown.
  const archive = service.hold('GET /day-reviews/archive');
  const refreshed = review.refresh();
  await archive.arrived;

  await signOut();
  await signIn(service, 'ward');
  const opened = review.open();
  archive.release();
  await Promise.all([refreshed, opened]);

  expect(review.get()).toMatchObject({
    panel: null,
    activeYmd: null,
    answers: { comment: '', sleep_1_5: null },
  });
  // Compares with what the service gives this member directly, since both archives might have
  // entries.
  const own = await service.call('ward', 'GET /day-reviews/archive?limit=14');
  expect(review.get().archive.items.map(({ ymd }) => ymd)).toEqual(
    own.body.items.map(({ ymd }: { ymd: string }) => ymd),
  );
  expect(takeAlerts()).toEqual([]);
});

test('answers of a day that is over are not sent, neither at midnight nor on the next evening', async () => {
  const review = await openInTheEvening();
  review.change(MARKS);
  at('00:05', '2025-03-13');
  // Also not when the page is pulled down meanwhile.
  await Promise.all([review.submit(), review.refresh()]);
  expect(takeAlerts()).toEqual([expect.stringContaining('Наступил новый день')]);

  at('21:00', '2025-03-13');
  await review.open();
  // The new day's card has emptied the form, so there is nothing complete to send.
  await review.submit();
  expect(service.requests(SAVE)).toEqual([]);
});

test('an evening that was still open on an eastern phone’s next morning is not sent for the new day', async () => {
  await signIn(service);
  at('08:00', '2025-03-13');
  // The phone is already on the 13th while the service still has the 12th open, so the card and
  // the marks belong to the 12th.
  service.world.clock.set(`${TODAY}T23:00:00`);
  const review = createDayReview();
  await review.open();
  review.change(MARKS);

  at('21:00', '2025-03-13');
  await confirm('dinner');
  await review.open();
  await review.submit();
  // The card could be answered now. What prevents the request is that the marks went with the old
  // card.
  expect(statusOf(review)).toBe('ready');
  expect(service.requests(SAVE)).toEqual([]);
});

test('an evening that the service still has open after the phone’s midnight is saved, once it can be asked', async () => {
  const review = await openInTheEvening();
  at('23:55');
  review.change(MARKS);
  at('00:05', '2025-03-13');
  // Here the service stays on the 12th after the phone has moved on. Submit must ask for the card
  // to find that out, and the first time this fails.
  service.world.clock.set(`${TODAY}T23:05:00`);
  service.fault(CARD, { status: 500, code: 'card_unavailable' });
  await review.submit();
  expect(takeAlerts()).toEqual(['Карта дня: card_unavailable']);
  expect(service.requests(SAVE)).toEqual([]);

  // The card comes back with the same day, so the marks still in the form are sent for it.
  await review.submit();
  expect(review.get().card?.existing_review).toMatchObject({ ymd: TODAY, answers: MARKS });
});

test('a save that is refused or lost leaves the form as it was, to be sent again', async () => {
  const review = await openInTheEvening();
  review.openPanel('answers');
  review.change({ ...MARKS, comment: 'Дорога' });
  // Three ways to fail: a refusal with a code, a body that is no JSON, and an answer lost on its
  // way. The first alert shows the code, the second a general text, the third the missing
  // connection.
  service.fault('POST /day-reviews/today', { status: 503, code: 'try_later' });
  await review.submit();
  service.fault('POST /day-reviews/today', { status: 502, body: '<html>Bad gateway</html>' });
  await review.submit();
  service.fault('POST /day-reviews/today', { lose: 'answer' });
  await review.submit();
  expect(takeAlerts()).toEqual([
    'Карта дня: try_later',
    'Карта дня: Не получилось. Попробуй ещё раз.',
    expect.stringContaining('Нет связи'),
  ]);
  expect(review.get()).toMatchObject({ panel: 'answers', submitting: false, answers: { comment: 'Дорога' } });

  // After the lost answer the same form is sent once more and must end as an ordinary saved
  // evening.
  await review.submit();
  expect(statusOf(review)).toBe('submitted');
});

test('a saved evening makes the kept progress stale, which counts its steps', async () => {
  const review = await openInTheEvening();
  // The snapshot is fresh when written, so the wish to refresh it below comes from the save.
  await writeProgressSnapshot('usr_solo', {});
  review.change({ ...MARKS, steps: 8200 });
  await review.submit();
  expect(progressSnapshotFocusAction(await readProgressSnapshot('usr_solo'))).toBe(
    'render_cached_and_refresh',
  );
});

test('facts that change twice take two presses, and the rating survives', async () => {
  // Logs food directly at the service, behind the store's back, so the saved reading falls behind
  // the facts.
  const eat = (name: string) =>
    service.call('solo', 'POST /nutrition/log/item', {
      ...{ user_id: 'usr_solo', ymd: TODAY, list_scope: 'plan_day', meal_slot: 'dinner' },
      ...{ food_id: 'honey_cake', name, grams: 120, source: 'search' },
    });
  await confirm('dinner');
  const review = await openSaved();
  await review.submitFeedback('hit');
  await eat('Торт');
  await review.refresh();
  expect(cardStatusOf(review.get().card)).toMatchObject({
    status: 'stale',
    narrative: null,
    freshnessReason: 'изменилось отмеченное питание',
    refreshAvailable: true,
  });

  // Eaten after the store took its fingerprint, so the first press sends an outdated one and is
  // refused. The load that follows fetches the current one for the second press.
  await eat('Пирог');
  await review.refreshStoredReview();
  expect(takeAlerts()).toEqual([expect.stringContaining('Факты обновились ещё раз')]);
  await review.refreshStoredReview();
  expect(cardStatusOf(review.get().card)).toMatchObject({
    status: 'submitted',
    narrative: { headline: expect.any(String) },
    feedback: { accuracy: 'hit' },
  });
  expect(takeAlerts()).toEqual([]);
});

test('a rating shows at once, and no older answer takes it back', async () => {
  const review = await openSaved();
  // This card is requested before the two ratings and released after them. Shown as it is, it
  // would undo them, so the store has to ask again.
  const card = service.hold(CARD);
  const refreshed = review.refresh();
  await card.arrived;
  await review.submitFeedback('miss');
  await review.submitFeedback('miss', { reason_code: 'data_gap' });
  card.release();
  await refreshed;

  expect(cardStatusOf(review.get().card).feedback).toMatchObject({
    accuracy: 'miss',
    reason_code: 'data_gap',
  });
  expect(review.get().archive.items[0]?.review_feedback?.reason_label).toBe('Мало данных');
});

test('each event is told once a day, and again only if it did not arrive', async () => {
  // Makes the first event fail, which is why screen_opened is sent a second time when the card is
  // shown after the save.
  service.fault('POST /day-reviews/events', { status: 500 });
  const review = await openInTheEvening();
  review.pickHypothesis('resource');
  // Choosing a second hypothesis on the same day sends no second event.
  review.pickHypothesis('logistics');
  review.change(MARKS);
  await review.submit();
  review.openPanel('facts');
  review.openPanel('why');
  await review.submitFeedback('want_more');
  // Also not repeated, so the last event is still that of want_more, which is no accuracy and is
  // reported as none.
  await review.submitFeedback('hit');
  expect(review.get().dossierLayer).toBe('traces');
  expect(eventsSent()).toEqual([
    'screen_opened',
    'self_hypothesis_selected',
    'submit_started',
    'submit_succeeded',
    'screen_opened',
    'review_revealed',
    'dossier_opened',
    'feedback_submitted',
  ]);
  expect(service.requests('POST /day-reviews/events').at(-1)?.body).toMatchObject({
    ymd: TODAY,
    metadata_json: { source: 'day_review_screen', has_self_hypothesis: true, feedback_accuracy: 'none' },
  });
});
