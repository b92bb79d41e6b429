/*
 * Exercises email sign-in through the rendered screen: the tests type and press by visible label,
 * read the alert that follows, and compare the session, the path and the requests sent. The
 * service issues real codes for its test accounts, and single answers are replaced, held or
 * altered to reach the failures. Helpers consume one alert per action, so an action that raises an
 * alert needs its alert read before the next one. The last group covers signing in again to finish
 * a stored account deletion.
 */
import { act, fireEvent, renderRouter, screen, waitFor } from 'expo-router/testing-library';
import { router } from 'expo-router';
import {
  ACCOUNT_DELETION_RECOVERY_RETRY_EVENT,
  persistPendingAccountDeletion,
  type PendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { confirmedMarker, requestingMarker } from '@/lib/accountDeletion/pendingAccountDeletion.fixture';
import { getAuthSession } from '@/lib/session/authSession';
import type { JsonRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { appEvents } from '@/platform/appEvents';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { EmailAuthScreen } from './EmailAuthScreen';
import { readSignInPurpose } from './signInPurpose';

const REQUEST = 'POST /auth/email/request-code';
const CONFIRM = 'POST /auth/email/confirm-code';
const SOLO = 'solo@velmolab.example';

let service: TestService;
let currentPath: () => string;

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  // An alert left over from the test before would be taken for the first answer of this one.
  alerts.clear();
  await signOut();
});

/**
 * The purpose is built straight from params, so the route itself carries none. The screen is
 * pushed on top of the index page, which gives the back button somewhere to go. The other pages
 * render nothing and are told apart by path.
 */
function open(params: JsonRecord = {}) {
  const Elsewhere = () => null;
  const app = renderRouter({
    index: Elsewhere,
    '(tabs)/profile': Elsewhere,
    'auth/email': () => <EmailAuthScreen purpose={readSignInPurpose(params)} />,
  });
  act(() => router.push('/auth/email'));
  currentPath = () => app.getPathname();
}

const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
/**
 * The body of the latest confirmation, or undefined when none was sent.
 */
const lastConfirmation = () => service.requests(CONFIRM).at(-1)?.body;

/**
 * Waits for an alert, returns its text and clears it. Without the clearing, the next wait would
 * end at once with the old message.
 */
async function nextAlert() {
  await waitFor(() => expect(alerts.current()).not.toBeNull());
  const message = alerts.current()?.message;
  await act(async () => alerts.clear());
  return message;
}

function answerTo(button: string) {
  press(button);
  return nextAlert();
}

/**
 * The alert has to be awaited before the code is typed: the code field appears only after the
 * request has succeeded, and the service has no code to give before that.
 */
async function enterCodeOf(email: string) {
  type('Email', email);
  await answerTo('Получить код');
  type('Код из письма', service.code(email));
}

test('an address without "@" and an empty code are refused on the phone', async () => {
  open();
  type('Email', 'solo');
  expect(await answerTo('Получить код')).toBe('Введи корректный email.');
  await enterCodeOf(SOLO);
  type('Код из письма', '  ');
  expect(await answerTo('Войти')).toBe('Введи код.');
  type('Email', 'solo');
  expect(await answerTo('Войти')).toBe('Некорректный email.');
  // The single request is the one made inside enterCodeOf. None of the three refusals reached the
  // service.
  expect(service.requests('POST /auth')).toHaveLength(1);
});

// The message is taken from detail first, whether it is text or an object holding error, and then
// from error. A body that is not JSON gives only the status. An answer of 200 with ok: false is
// still a refusal.
test.each([
  [200, { ok: false, detail: 'Рано.', error: 'другое' }, 'Рано.'],
  [200, { ok: false, detail: { error: 'Рано.' }, error: 'другое' }, 'Рано.'],
  [429, { error: 'Рано.' }, 'Рано.'],
  [500, { detail: 'Internal Server Error' }, 'Internal Server Error'],
  [502, '<html>Шлюз недоступен</html>', 'HTTP 502'],
])('a request answered %s %j shows "%s" and asks for no code', async (status, body, shown) => {
  service.fault(REQUEST, { status, body });
  open();
  type('Email', SOLO);
  expect(await answerTo('Получить код')).toBe(shown);
  expect(screen.queryByLabelText('Код из письма')).toBeNull();
});

// The id that came with the refusal is sent with the next confirmation. Editing the address drops
// it, even when only the case changes, but the typed code stays in its field, so the last
// confirmation succeeds without retyping.
test('a refused resend keeps the verification id that it names, until the address is edited', async () => {
  open();
  await enterCodeOf(SOLO);
  service.fault(REQUEST, { status: 429, body: { detail: { error: 'Рано.', verification_id: 'ver_named' } } });
  await answerTo('Отправить код заново');
  await answerTo('Войти');
  expect(lastConfirmation()).toMatchObject({ verification_id: 'ver_named' });

  type('Email', SOLO.toUpperCase());
  expect(await answerTo('Войти')).toBe('Вход выполнен.');
  expect(lastConfirmation()).not.toHaveProperty('verification_id');
});

test('the form is locked while it waits, and free again when no answer comes', async () => {
  open();
  await enterCodeOf(SOLO);
  // The confirmation gets no answer, which keeps the form waiting until its request gives up
  // within the 30 seconds that pass below.
  service.hold(CONFIRM, 'request');
  press('Войти');
  expect(screen.getByRole('button', { name: 'Проверка...' })).toBeDisabled();
  expect(screen.getByRole('button', { name: 'Отправить код заново' })).toBeDisabled();
  expect(screen.getByLabelText('Email')).toHaveProp('readOnly', true);

  await act(() => jest.advanceTimersByTimeAsync(30_000));
  expect(await nextAlert()).toMatch(/^Нет связи/);
  expect(await answerTo('Войти')).toBe('Вход выполнен.');
});

// The member signed in beforehand differs from the one whose code is entered, so a session written
// too early would show. A 200 without a user id or an access token counts as a failure, and a JSON
// error without detail or error is shown whole.
test.each([
  [200, { account: {}, auth: { access_token: 't' } }, 'account.user_id is missing'],
  [200, { account: { user_id: 'usr_solo' }, auth: {} }, 'auth.access_token is missing'],
  [400, { code: 'no', message: 'Код не подошёл.' }, '{"code":"no","message":"Код не подошёл."}'],
  [502, '<html>Шлюз недоступен</html>', 'HTTP 502'],
])('a confirmation answered %s %j leaves the signed-in member in place', async (status, body, shown) => {
  const before = await signIn(service, 'ward');
  open();
  await enterCodeOf(SOLO);
  service.fault(CONFIRM, { status, body });
  expect(await answerTo('Войти')).toBe(shown);
  expect(await getAuthSession()).toEqual(before);
});

test('a bare token at the top level signs in, and a way back without an item leads to the profile', async () => {
  open({ returnTo: 'supply_item', returnProgramId: 'p1', returnItemId: ' ' });
  await enterCodeOf(SOLO);
  // Moves the token out of auth in an otherwise genuine answer. The session must still be
  // complete, with bearer filled in as the token type.
  service.tamper<ReturnType<TestService['signIn']>>(CONFIRM, ({ account, auth }) => ({
    account,
    access_token: auth.access_token,
  }));
  await answerTo('Войти');
  expect(await getAuthSession()).toMatchObject({ user_id: 'usr_solo', token_type: 'bearer' });
  // The blank item id makes the way back to the supply item unusable, so the profile is opened
  // instead. The path lacks (tabs) because a route group is not part of it.
  expect(currentPath()).toBe('/profile');
});

test('a member who goes back without waiting is signed in and stays where they went', async () => {
  open();
  await enterCodeOf(SOLO);
  // The answer is held so that the screen can be left first. Its arrival must still store the
  // session, but must not navigate away from the index page.
  const answer = service.hold(CONFIRM);
  press('Войти');
  press('Назад');
  answer.release();
  expect(await nextAlert()).toBe('Вход выполнен.');
  expect(currentPath()).toBe('/');
});

describe('to finish a deletion', () => {
  // The marker is stored before the screen opens, so that the screen finds it. Waiting for the
  // address to appear keeps what a test types next from racing with the filling-in. The earlier
  // session is returned for comparison.
  async function openForRecovery(stored: PendingAccountDeletion) {
    const before = await signIn(service, 'solo');
    await persistPendingAccountDeletion(stored);
    open({ returnTo: 'account_deletion' });
    await screen.findByDisplayValue(SOLO);
    return before;
  }

  test('the owner signs in afresh, and the deletion is resumed behind the open screen', async () => {
    const before = await openForRecovery(requestingMarker);
    const onRetry = jest.fn();
    const stopListening = appEvents.listen(ACCOUNT_DELETION_RECOVERY_RETRY_EVENT, onRetry);
    await enterCodeOf(SOLO);
    expect(await answerTo('Войти')).toMatch(/^Завершаем сохранённый запрос/);
    stopListening();

    expect(onRetry).toHaveBeenCalledTimes(1);
    // A new token proves a fresh sign-in; the member was signed in already, so the user id alone
    // would prove nothing.
    expect((await getAuthSession())?.access_token).not.toBe(before.access_token);
    expect(currentPath()).toBe('/auth/email');
  });

  // The code itself is valid for ward, so the refusal comes from the account being a different one
  // and not from a bad code.
  test("another account's code does not touch the session", async () => {
    const before = await openForRecovery(requestingMarker);
    await enterCodeOf('ward@velmolab.example');
    expect(await answerTo('Войти')).toMatch(/^Этот email относится к другому аккаунту/);
    expect(await getAuthSession()).toEqual(before);
  });

  // With the confirmed marker a code can still be requested, but pressing sign-in ends on the
  // phone with no confirmation sent.
  test('nothing is confirmed once the service has accepted the deletion', async () => {
    await openForRecovery(confirmedMarker);
    await enterCodeOf(SOLO);
    expect(await answerTo('Войти')).toMatch(/^Сохранённый запрос на удаление не найден/);
    expect(service.requests(CONFIRM)).toEqual([]);
  });
});
