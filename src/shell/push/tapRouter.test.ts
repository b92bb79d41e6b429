/*
 * Drives the coaching and the order router side by side over an in-memory notification centre, and
 * records the routes they open. A tap reaches them in two ways: as the last tap, which is read
 * when a router starts, or through the listener while it runs. Handling is asynchronous, so each
 * test settles before it looks at the result.
 */
import { notificationCentre, tapNotification } from '@/platform/notifications.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { coachingTaps, createTapRouter, orderTaps } from './tapRouter';

const DELIVERY = '/(tabs)/more/delivery';
const INBOX = '/(tabs)/more/trainers?inbox=1';

const coaching = (event: string, payload = {}) => ({
  event_type: `coaching.${event}`,
  payload: { user_id: 'usr_solo', ...payload },
});
const shipment = (payload = {}) => ({
  event_type: 'shipment_delivered',
  source: 'velmo_backend',
  target_type: 'shipment',
  payload: { user_id: 'usr_solo', shipment_id: 's1', ...payload },
});

let opened: string[];
let stops: (() => void)[];

const settle = () => jest.advanceTimersByTimeAsync(10);

/**
 * Both rules see every tap, as in the app, so a route opened by the wrong router or by both would
 * show up in opened.
 */
function startRouters() {
  stops = [coachingTaps, orderTaps].map((rule) =>
    createTapRouter(rule, (route) => opened.push(route)).start(),
  );
}

beforeEach(async () => {
  jest.useFakeTimers();
  opened = [];
  await signIn(startService());
});

// The last test has stopped its routers already, so stopping has to bear being called twice.
afterEach(() => stops.forEach((stop) => stop()));

// The signed-in member is usr_solo, so a notice for usr_ward opens nothing. The ward id w&1
// arrives as w%261, which keeps the ampersand from splitting the query.
test.each([
  [coaching('photo.appended', { ward_id: 'w&1' }), '/(tabs)/more/coaching-photo-report?ward=w%261'],
  [coaching('photo.created'), INBOX],
  [coaching('inquiry.answered', { ward_id: 'w1' }), INBOX],
  [coaching('relationship.ended'), '/(tabs)/more/coaching'],
  [shipment(), DELIVERY],
  [coaching('something.new'), null],
  [coaching('inquiry.received', { user_id: 'usr_ward' }), null],
  [shipment({ user_id: 'usr_ward' }), null],
  [shipment({ shipment_id: '' }), null],
  [{ ...shipment(), source: 'elsewhere' }, null],
  [{ ...shipment(), target_type: 'order' }, null],
])('the app started by %j opens %s, and forgets the tap only if it opened something', async (data, route) => {
  notificationCentre.lastTap = { id: 'tap', data };
  startRouters();
  await settle();

  expect(opened).toEqual(route ? [route] : []);
  expect(notificationCentre.lastTap === null).toBe(route !== null);
});

test('a tap that is reported twice opens its page once, and the next tap opens it again', async () => {
  startRouters();
  tapNotification({ id: 'a', data: shipment() });
  await settle();
  // Coaching remembers one tap: the second b is dropped, then c opens the inbox again. Orders
  // remember a hundred, so d opens the delivery page while a, seen at the start, is still dropped.
  // That makes four pages out of six taps.
  for (const id of ['b', 'b', 'c']) tapNotification({ id, data: coaching('inquiry.received') });
  for (const id of ['d', 'a']) tapNotification({ id, data: shipment() });
  await settle();

  expect(opened).toEqual([DELIVERY, INBOX, INBOX, DELIVERY]);
});

// A missing member must not match a missing addressee, so the router asks for a user id before it
// compares the two.
test('a guest is sent nowhere, even by a notice that names nobody', async () => {
  await signOut();
  startRouters();
  tapNotification({ id: 'a', data: shipment({ user_id: '' }) });
  await settle();
  expect(opened).toEqual([]);
});

test('a router that is stopped while it reads the session opens nothing', async () => {
  startRouters();
  // Settling first lets the listener be registered. The tap is then under way when the routers
  // stop, and the check made after the session is read has to drop it.
  await settle();
  tapNotification({ id: 'a', data: shipment() });
  stops.forEach((stop) => stop());
  await settle();
  expect(opened).toEqual([]);
});
