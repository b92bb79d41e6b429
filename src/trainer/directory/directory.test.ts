/*
 * Runs the directory's stores and forms against a test service, with faults and held replies
 * standing for a bad connection. Most of the cases turn on one rule: a change without a clear
 * answer stays in its slot and goes out again under the same request_id, and nothing else takes
 * its place meanwhile. Time is faked, so timers and pending promises move on when a test calls
 * pass().
 */
import { keepForm, enteredIn } from '@/coaching/commands/keptForms';
import { setAppActive } from '@/platform/appState.memory';
import { keyValueStore } from '@/platform/keyValueStore';
import { gallery } from '@/platform/photos.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createReviewForm } from '../reviews/createReviewForm';
import { createConnection } from './createConnection';
import { createDirectory } from './createDirectory';
import { createInquiryFeed } from './createInquiryFeed';
import { createPhotoUpload } from './createPhotoUpload';
import { createProfileForm } from './createProfileForm';
import { directoryClient } from './directoryClient';
import { directoryForm } from './directoryForm';
import { mutateDirectory, pendingDirectory } from './mutateDirectory';

const ASK = 'POST /coaching/directory/inquiries';
const PUBLISH = 'POST /coaching/directory/profile';
const MEDIA = 'POST /coaching/directory/media';
const CONNECT = 'POST /coaching';
const INQUIRIES = 'GET /coaching/directory/inquiries';

let service: TestService;
beforeEach(() => {
  // Faked before the service starts, and for each test anew, so that intervals and timeouts run by
  // pass() and not by the real clock.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
});

const pass = (durationMs = 1000) => jest.advanceTimersByTimeAsync(durationMs);
/**
 * The request ids of the attempts on one line, repeats included. Equal ids mean that one change
 * was sent again; a second id means a new change.
 */
const idsOf = (line: `POST /${string}`) =>
  service.attempts(line).map(({ body }) => (body as { request_id: string }).request_id);

let count = 0;
/**
 * Each call makes new ids from the counter: the first ends in 000000000001, the next in
 * 000000000002. A change sent twice by mistake would therefore show as two ids.
 */
const inquiryTo = (trainer_id: string) => ({
  request_id: `3f2b8c1e-52a7-4d0e-9a51-${String(++count).padStart(12, '0')}`,
  base_revision: 0,
  inquiry_id: `3f2b8c1e-52a7-4d0e-9a52-${String(count).padStart(12, '0')}`,
  trainer_id,
  channel: 'telegram',
  contact: '@anna',
  message: '',
  terms_version: 'trainer_directory_v1',
});
const ask = (owner: string, trainer = 'usr_trainer2') =>
  mutateDirectory(owner, '/inquiries', inquiryTo(trainer));

// The status alone doesn't decide. A 409 with a web page for a body says nothing about the change,
// so it waits, while a 409 with an error code is final. A 404 with an unknown code is final too,
// though its text is the general one. 412 and 503 with an empty body wait; 422 doesn't.
test.each([
  [412, {}, 'Запрос не подтверждён (412). Черновик сохранён.', true],
  [503, {}, 'Запрос не подтверждён (503). Черновик сохранён.', true],
  [409, '<html>Wi-Fi</html>', 'Запрос не подтверждён (409). Черновик сохранён.', true],
  [404, { error: 'unheard_of' }, 'Запрос не подтверждён (404). Черновик сохранён.', false],
  [409, { error: 'coaching_inquiry_already_pending' }, 'Вы уже отправили запрос этому тренеру.', false],
  [422, {}, 'Проверьте имя, текст и фотографию карточки. Данные не прошли проверку.', false],
])('a change refused with %i %j waits only where it may still succeed', async (status, body, text, waits) => {
  const { user_id: owner } = await signIn(service, 'family');
  service.fault(ASK, { status, body });
  await expect(ask(owner)).rejects.toThrow(text);
  expect((await pendingDirectory(owner)) !== null).toBe(waits);
});

test('a reply that confirms nothing leaves the change waiting, and what was typed for it', async () => {
  const { user_id: owner } = await signIn(service, 'family');
  const typed = directoryForm(owner, '/inquiries', 'usr_trainer2', 0);
  keepForm(typed, { contact: '@anna' });
  // A success by its status, but the body doesn't confirm this inquiry, so the change has to be
  // treated as unanswered.
  service.fault(ASK, { status: 200, body: { revision: 0, replayed: false } });
  await expect(ask(owner)).rejects.toThrow('Не удалось подтвердить результат.');
  // This second ask carries an id of its own. That idsOf finds a single id at the end shows that
  // it was turned away before it was sent.
  await expect(ask(owner)).rejects.toThrow('Сначала нажмите «Проверить предыдущий запрос».');
  expect(enteredIn(typed)).toBeDefined();

  await mutateDirectory(owner);
  expect(new Set(idsOf(ASK)).size).toBe(1);
  // The typed contact outlives the unclear reply above and goes once the repeat is confirmed.
  expect(enteredIn(typed)).toBeUndefined();
  await expect(mutateDirectory(owner)).rejects.toThrow('Нет неподтверждённых запросов.');
});

test("a card's publication waits for its member, and leaves no draft wherever it is confirmed", async () => {
  const { user_id: owner } = await signIn(service, 'trainer');
  const mine = await directoryClient.mine(owner);
  const form = createProfileForm(owner, mine);
  form.open();
  await pass();
  form.change({ bio: 'Новый подход' });
  // The member can't tell a lost answer from a lost request, so send() gives null and the form
  // goes over to checking.
  service.fault(PUBLISH, { lose: 'answer' });
  expect(await form.send(true, mine)).toBeNull();
  expect(form.get()).toMatchObject({ isChecking: true });

  // With another member signed in, the first one's card must neither be sent nor show up as
  // theirs: the attempts stay at one.
  const { user_id: other } = await signIn(service, 'solo');
  await expect(mutateDirectory(owner)).rejects.toThrow('Аккаунт изменился. Откройте раздел заново.');
  expect(await pendingDirectory(other)).toBeNull();
  expect(idsOf(PUBLISH)).toHaveLength(1);

  await signIn(service, 'trainer');
  const directory = createDirectory(owner);
  directory.load();
  await pass();
  expect(directory.get()).toMatchObject({ pending: '/profile', busy: false });
  // Confirmed here by the directory and not by the form that sent it. The new bio shows in `mine`,
  // and the repeat has used the first id.
  directory.replay();
  await pass();
  expect(directory.get()).toMatchObject({ pending: null, mine: { profile: { bio: 'Новый подход' } } });
  expect(new Set(idsOf(PUBLISH)).size).toBe(1);

  // Without a profile the form has no text but that of a draft, so an empty bio proves that the
  // draft is gone.
  const reopened = createProfileForm(owner, { ...mine, profile: null });
  reopened.open();
  await pass();
  expect(reopened.get().card.bio).toBe('');
});

test("a trainer's page that comes late takes nobody away from what they have opened since", async () => {
  const { user_id: owner } = await signIn(service, 'solo');
  const directory = createDirectory(owner);
  // Held back so that the inbox can be opened while the page is on its way. openTrainer() noted a
  // null panel at its start; finding 'inbox' at the end, it leaves the panel alone.
  const page = service.hold('GET /coaching/directory/trainer/usr_trainer2');
  directory.openTrainer('usr_trainer2');
  await page.arrived;
  directory.open('inbox');
  page.release();
  await pass();
  expect(directory.get()).toMatchObject({ panel: 'inbox', busy: false });
});

test('a review published on another screen counts in the list on the way back', async () => {
  const { user_id: owner } = await signIn(service, 'ward');
  const directory = createDirectory(owner);
  directory.applyFilter({ ...directory.get().filter, q: 'гринёв' });
  await pass();
  const listed = () => directory.get().list?.items[0];
  // Noted before the review, so the test compares with the count as listed and needs no fixed
  // figure.
  const before = listed();

  const form = createReviewForm(owner, 'usr_trainer', () => {});
  form.open();
  await pass();
  expect(await form.publish({ stars: 1, display_name: 'Марина', comment: '' }, false)).toBe(true);
  // refresh() asks for the same filter and offset again without emptying the list, which is what
  // brings in the new count.
  directory.refresh();
  await pass();
  expect(listed()).toMatchObject({ review_count: Number(before?.review_count) + 1 });
});

test('a stored draft that is too long counts as none', async () => {
  const { user_id: owner } = await signIn(service, 'trainer');
  // One character over MOST_BIO_CHARS. The whole draft is dropped, its valid name too, and the
  // card shows the name from the service without an error message.
  const draft = { name: 'Дмитрий', bio: 'я'.repeat(1201), avatar: null };
  await keyValueStore.set(`coaching.directory.profile.draft.v1:${owner}`, JSON.stringify(draft));
  const form = createProfileForm(owner, await directoryClient.mine(owner));
  form.open();
  await pass();
  expect(form.get()).toMatchObject({ isReady: true, card: { name: 'Дмитрий Гринёв' }, message: '' });
});

test('a photo without an answer is sent again as it is, and only a refusal for good lets another be chosen', async () => {
  const { user_id: owner } = await signIn(service, 'trainer');
  const photo = createPhotoUpload(owner);
  // One character over the limit: refused while picking, so nothing reaches the service and
  // nothing is held.
  gallery.choice = 'A'.repeat(4_000_001);
  expect(await photo.upload()).toBeNull();
  expect(photo.get().message).toBe('Выберите фотографию до 3 МБ.');
  expect(service.attempts(MEDIA)).toEqual([]);

  gallery.choice = 'A'.repeat(4_000_000);
  const sending = service.hold(MEDIA, 'request');
  const first = photo.upload();
  await sending.arrived;
  // Long enough for the unanswered request to be given up. The photo then stays held, as it may
  // have arrived.
  await pass(15_000);
  expect(await first).toBeNull();
  expect(photo.get().isHeld).toBe(true);

  // A new choice in the gallery that must not be picked up: the held photo goes first. The daily
  // limit keeps it held for a later try, while an invalid photo is let go.
  gallery.choice = 'B';
  service.fault(MEDIA, { status: 429, body: { error: 'coaching_photo_daily_limit' } });
  await photo.upload();
  expect(photo.get()).toMatchObject({ isHeld: true, message: 'Лимит фотографий на сегодня исчерпан.' });
  service.fault(MEDIA, { status: 422, body: { error: 'coaching_photo_invalid' } });
  await photo.upload();
  expect(photo.get().isHeld).toBe(false);
  // Three attempts, one id: the unanswered one, the one over the limit and the one refused for
  // good.
  const [id, ...again] = idsOf(MEDIA);
  expect(again).toEqual([id, id]);
});

test("another offer's connection is never sent in place of the one that was pressed", async () => {
  const { user_id: owner } = await signIn(service, 'solo');
  const [a, b] = ['usr_trainer2', 'usr_trainer3'].map((trainer) => createConnection(owner, trainer)) as [
    ReturnType<typeof createConnection>,
    ReturnType<typeof createConnection>,
  ];
  a.load();
  b.load();
  await pass();
  const offers = (await directoryClient.inquiries(owner, 0)).items;
  const choiceFor = (trainer: string) => ({
    code: offers.find(({ trainer_id }) => trainer_id === trainer)?.reply_code ?? '',
    scopes: ['food.read'],
    isAccepted: true,
  });
  // The first offer's connection is left without an answer, and this is what blocks the second
  // card below.
  service.fault(CONNECT, { lose: 'answer' });
  expect(await a.connect(choiceFor('usr_trainer2'))).toBe(false);

  // Pressed twice to show that the first refusal doesn't clear the way for the second. Both
  // presses show what waits for the other trainer and send nothing.
  for (let press = 0; press < 2; press++) {
    expect(await b.connect(choiceFor('usr_trainer3'))).toBe(false);
    expect(b.get()).toMatchObject({
      message: 'Завершите предыдущее действие в тренерской или в исходной карточке.',
      pending: { connect_access: { expected_trainer_id: 'usr_trainer2' } },
    });
  }
  expect(idsOf(CONNECT)).toHaveLength(1);

  // Empty choices are enough here, because this press repeats the stored connection under its
  // first id.
  expect(await a.connect({ code: '', scopes: [], isAccepted: false })).toBe(true);
  expect(a.get().isConnected).toBe(true);
  expect(new Set(idsOf(CONNECT)).size).toBe(1);
  // What waited on the other card is settled: its press finds out what holds now.
  expect(await b.connect(choiceFor('usr_trainer3'))).toBe(false);
  expect(b.get()).toMatchObject({ pending: null, role: { trainer_id: 'usr_trainer2' } });
  // Still the first attempt and its repeat: the last press on the other card has sent no
  // connection of its own.
  expect(idsOf(CONNECT)).toHaveLength(2);
});

test('requests are asked for anew every 30 seconds, and at once when the member is back', async () => {
  const { user_id: owner } = await signIn(service, 'solo');
  const feed = createInquiryFeed(owner, 0);
  const close = feed.open();
  // Two by now: one on opening and one from the timer at 30 seconds.
  await pass(30_000);
  expect(service.attempts(INQUIRIES)).toHaveLength(2);
  setAppActive(false);
  // Three periods go by in the background without a request. Coming back then asks at once, within
  // the one second of the next pass().
  await pass(90_000);
  expect(service.attempts(INQUIRIES)).toHaveLength(2);

  setAppActive(true);
  await pass();
  expect(service.attempts(INQUIRIES)).toHaveLength(3);
  expect(feed.get()).toMatchObject({ page: { items: { length: 5 } }, error: '' });
  close();
  // Closing ends the timer, so the count stays at three after another three periods.
  await pass(90_000);
  expect(service.attempts(INQUIRIES)).toHaveLength(3);
});
