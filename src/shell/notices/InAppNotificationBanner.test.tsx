/*
 * Tests the banner together with its store against a test service, with the disk, links and app
 * state kept in memory. Each test publishes notices or sets faults, mounts the banner, and then
 * moves fake time forward to let requests and polls happen. Results are read from the screen, from
 * the receipts the service got and from the router mock. Faults and held answers must be set
 * before the step that sends the request.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { DeviceEventEmitter } from 'react-native';
import { readAnnouncement } from '@/lib/announcements/announcement';
import { recordReceipt } from '@/lib/announcements/receipts';
import { publishPlanStoreSnapshot } from '@/lib/planStore/planStore';
import type { JsonRecord } from '@/lib/read';
import { setAppActive } from '@/platform/appState.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { otherApps } from '@/platform/links.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { InAppNotificationBanner } from './InAppNotificationBanner';

jest.mock('expo-router', () => ({ router: { push: jest.fn() } }));

const LIST = 'GET /membership/notifications';
const RECEIPT = 'POST /membership/notifications/';
const CROSS = 'Скрыть уведомление';
const PROMPT = 'Добавьте замеры тела';

let service: TestService;

const wait = (durationMs = 1000) => act(() => jest.advanceTimersByTimeAsync(durationMs));
/**
 * Matches POLL_EVERY_MS in noticeBanner.ts. If that interval grows, this wait no longer reaches
 * the next poll.
 */
const nextPoll = () => wait(90_000);
/**
 * Uses the query for all matches, since the same text can stand on the card and in the sheet, and
 * a query for one would throw.
 */
const isShown = (text: string) => screen.queryAllByText(text).length > 0;
const receiptsSent = () => service.requests(RECEIPT).map(({ body }) => (body as JsonRecord).event);

const publish = (fields: JsonRecord = {}) =>
  service.control('POST /__control/notices', {
    email: 'solo',
    title: 'Собрание',
    message: 'В пятницу в 19:00',
    ...fields,
  });

async function start() {
  render(<InAppNotificationBanner />);
  await wait();
}

async function press(name: string | RegExp) {
  fireEvent.press(screen.getByRole('button', { name }));
  await wait();
  // The sheet starts to leave only once that has been drawn.
  await wait();
}

beforeEach(async () => {
  // Timers are faked before anything is mounted, so that the banner's poll interval runs on the
  // test's time.
  jest.useFakeTimers();
  // The router mock is shared by the whole file, so calls from an earlier test would otherwise be
  // counted here.
  jest.mocked(router.push).mockClear();
  service = startService();
  await signOut();
  await signIn(service);
});

test('the banner shows the first notice that still needs the member', async () => {
  // The stored id has spaces around it and must still match ntf_3. Of the seven items, null, the
  // blank id, the inactive, the confirmed and the dismissed one are passed over, which leaves
  // ntf_4 as the first.
  disk.entries.set('velmo.in_app_notifications.dismissed.v1:usr_solo', '[" ntf_3 "]');
  const items = [
    null,
    { notification_id: ' ', title: 'Без номера' },
    { notification_id: 'ntf_1', title: 'Снято', is_active: false },
    { notification_id: 'ntf_2', title: 'Подтверждено', confirmed: true },
    { notification_id: 'ntf_3', title: 'Скрыто' },
    { notification_id: 'ntf_4', title: 'Первое' },
    { notification_id: 'ntf_5', title: 'Второе' },
  ];
  service.fault(LIST, { status: 200, body: { items } });
  await start();
  expect(isShown('Первое')).toBe(true);

  // A failed lookup ends in the catch of poll, which clears the notice. With the card gone, there
  // is no button left on the screen.
  service.fault(LIST, { lose: 'request', times: 2 });
  await nextPoll();
  expect(screen.queryByRole('button')).toBeNull();
});

test.each([
  ['none', false],
  ['read_or_dismissed', false],
  ['acknowledged', true],
])('a notice of mode "%s" that is crossed out comes back: %s', async (confirmation_mode, comesBack) => {
  await publish({ confirmation_mode });
  // The service refuses the receipts and goes on listing the notice, so only what the phone itself
  // knows can keep it away. A dismissal does not settle "acknowledged", so that one returns with
  // the next poll.
  service.fault(RECEIPT, { status: 500, times: 10 });
  await start();
  await press(CROSS);
  expect(isShown('Собрание')).toBe(false);

  await nextPoll();
  expect(isShown('Собрание')).toBe(comesBack);
});

// Opening sends "read" and leaving sends the second receipt. The banner goes only when one of them
// completes the notice's mode: "read" does so for the second row, while "acknowledged" needs its
// own button.
test.each([
  ['none', 'Закрыть', ['read', 'dismissed'], true],
  ['read', 'Закрыть', ['read', 'dismissed'], false],
  ['acknowledged', 'Закрыть', ['read', 'dismissed'], true],
  ['acknowledged', 'Понятно', ['read', 'acknowledged'], false],
])(
  'mode "%s", opened and left by "%s", reports %j; the banner stays: %s',
  async (mode, button, sent, stays) => {
    await publish({ confirmation_mode: mode });
    await start();
    await press(/Собрание/);
    expect(isShown('Понятно')).toBe(mode === 'acknowledged');
    await press(button);

    expect(receiptsSent()).toEqual(sent);
    expect([isShown('Закрыть'), isShown('Собрание')]).toEqual([false, stays]);
  },
);

test('a notice that is confirmed in the list of notices leaves the banner at once', async () => {
  const notice = readAnnouncement(await publish({ confirmation_mode: 'acknowledged' }));
  await start();
  for (const event of ['read', 'acknowledged'] as const) {
    // Checked before each receipt: in the second round it proves that "read" alone has left the
    // banner standing.
    expect(isShown('Собрание')).toBe(true);
    await act(() => recordReceipt('usr_solo', notice, event));
  }
  expect(isShown('Собрание')).toBe(false);
});

test('while a receipt cannot be queued, neither the cross nor the sheet pretends that it was', async () => {
  // With 120 receipts waiting there is no room for another, so recordReceipt rejects and dismiss
  // returns before hiding anything. The 500 below keeps the first flush from making room.
  const full = Array.from({ length: 120 }, (_, index) => ({ id: `ntf_old${index}`, event: 'read' }));
  disk.entries.set('velmo.announcement-receipts.v1:usr_solo', JSON.stringify(full));
  service.fault(RECEIPT, { status: 500 });
  await publish({ confirmation_mode: 'dismissed' });
  await start();

  await press(CROSS);
  await press(/Собрание/);
  await press('Закрыть');
  expect(isShown('Сначала синхронизируйте уведомления с сетью.')).toBe(true);

  // The next poll flushes the queue again. Now the dismissal can be queued, and it settles this
  // mode, so both the sheet and the card go.
  await nextPoll();
  await press('Закрыть');
  expect(screen.queryByRole('button')).toBeNull();
});

test.each([
  ['https://velmolab.example/news', ['https://velmolab.example/news'], []],
  ['/membership/documents', [], [['/membership/documents']]],
  ['intent://elsewhere', [], []],
])('the action %s opens %j outside the app and %j inside', async (action_url, outside, inside) => {
  await publish({ action_url });
  await start();
  await press(/Собрание/);
  // The label may stand on the card as well. The sheet is rendered after the card, so the last
  // match is the one in the sheet.
  fireEvent.press(screen.getAllByText('Открыть').at(-1)!);
  await wait();

  expect([otherApps.opened, jest.mocked(router.push).mock.calls]).toEqual([outside, inside]);
});

test('an answer that was on its way does not bring back a notice that has been crossed out', async () => {
  await publish({ confirmation_mode: 'dismissed' });
  await start();
  const answer = service.hold(LIST);
  // Coming to the foreground starts a second poll, whose answer is held. The cross then raises the
  // generation, which makes the function that would show this answer do nothing.
  setAppActive(true);
  await wait();
  await press(CROSS);
  answer.release();
  await wait();

  // Two requests prove that the held one was really sent; without it the test would pass for no
  // reason.
  expect(service.requests(LIST)).toHaveLength(2);
  expect(isShown('Собрание')).toBe(false);
});

test("the next member sees nothing of the last one's notice: not the banner, the sheet or a late answer", async () => {
  await publish();
  await publish({ email: 'ward', title: 'Новая тренировка' });
  await start();
  await press(/Собрание/);
  const answer = service.hold(LIST);
  setAppActive(true);
  await wait();

  // The change of member clears both the notice and the open sheet, and outdates the held answer.
  // It does not poll by itself, so the new member's notice appears only with the next poll.
  await act(() => signIn(service, 'ward'));
  answer.release();
  await wait();
  expect(isShown('Собрание')).toBe(false);

  await nextPoll();
  expect(isShown('Новая тренировка')).toBe(true);
});

test('the banner steps aside while the member types', async () => {
  await publish();
  await start();
  act(() => DeviceEventEmitter.emit('keyboardDidShow', { endCoordinates: { height: 300 } }));
  expect(isShown('Собрание')).toBe(false);
  act(() => DeviceEventEmitter.emit('keyboardDidHide'));
  expect(isShown('Собрание')).toBe(true);
});

// Covers the poll on mounting and one from the timer: both return before the list is requested
// when there is no user id.
test('nothing is asked for a guest', async () => {
  await signOut();
  await start();
  await nextPoll();
  expect(service.requests(LIST)).toEqual([]);
});

describe('the request for body measurements', () => {
  async function receivePlan(plan_phase: string, waist: number | null) {
    const measurements = { chest: 100, hips: 98, neck: 38, biceps: 35, waist };
    // The profile is filled before the plan is published, because the plan's change is what sets
    // off the check. Only the waist varies: one missing value is enough for the prompt.
    Object.assign(service.member().profile ?? {}, { measurements });
    publishPlanStoreSnapshot({ query: { userId: 'usr_solo' }, plan: { plan_phase } });
    await wait();
  }

  test.each([
    [' Active ', null, true],
    ['active', 84, false],
    ['prestart', null, false],
  ])('with a plan that is "%s" and a waist of %s it is shown: %s', async (phase, waist, shown) => {
    await start();
    await receivePlan(phase, waist);
    expect(isShown(PROMPT)).toBe(shown);
  });

  test('it gives way to a notice, leads to the form, and then never returns', async () => {
    await publish();
    await start();
    await receivePlan('active', null);
    // checkMeasurements drops a prompt while a notice is up. Once that has been crossed out, the
    // next poll finds no notice and shows the prompt.
    expect(isShown(PROMPT)).toBe(false);

    await press(CROSS);
    await nextPoll();
    await press(new RegExp(PROMPT));
    await nextPoll();

    expect(router.push).toHaveBeenCalledWith('/screens/BodyInputScreen');
    expect(isShown(PROMPT)).toBe(false);
    // The one receipt belongs to the crossed-out notice; the prompt was made on the phone and
    // sends none.
    expect(receiptsSent()).toEqual(['dismissed']);
  });
});
