/*
 * Calls the connection pages and the referral routes of a service that starts afresh before each
 * test, at 09:00 UTC on 12 March 2025. Tests act as a named member and check what the pages
 * return. The parcel test also moves a parcel through the control route, then compares the page
 * and the push notices with the parcel it got back.
 */
import { randomUUID } from 'node:crypto';
import { startService, type TestService } from '@testing/startService';

let service: TestService;
beforeEach(() => {
  service = startService({ now: '2025-03-12T09:00:00Z' });
});

/**
 * The user id is built from the caller's name, so members read their own pages. Only the body
 * comes back, which is why the 401 check below calls the service directly.
 */
const get = async (page: string, who = 'trainer') =>
  (await service.call(who, `GET /connections/${page}?user_id=usr_${who}`)).body;

test('the trainer has a record of every kind, newest first, and a newcomer has none', async () => {
  const history: { category: string; date: string }[] = await get('history');
  expect(new Set(history.map(({ category }) => category))).toEqual(
    new Set([
      ...['payment_paid', 'payment_pending', 'payment_cancelled', 'payment_expired'],
      ...['enrollment', 'quota'],
    ]),
  );
  // The copy matters: sort and reverse work in place, so without it the dates would be compared
  // with themselves and pass in whatever order they came.
  const dates = history.map(({ date }) => date);
  expect(dates).toEqual([...dates].sort().reverse());
  const carriers = (await get('shipments')).map((each: { carrier_code: string }) => each.carrier_code);
  expect(carriers.sort()).toEqual(['boxberry', 'cdek', 'fivepost', 'ozon', 'pochta']);

  for (const page of ['history', 'shipments', 'acceptances', 'quotas']) {
    expect(await get(page, 'ward')).toEqual([]);
  }
  expect((await service.call(null, 'GET /connections/shipments?user_id=u_1')).status).toBe(401);
});

test("a parcel's dates, status and push notice move together", async () => {
  const email = 'trainer@velmolab.example';
  const move = (stage: string) => service.control('POST /__control/shipments', { email, stage });
  const sent = await move('dispatched');
  expect(sent).toMatchObject({ status: 'in_transit', tracking_number: expect.stringMatching(/^\d{10}$/) });
  expect(sent).not.toHaveProperty('delivered_at');
  const arrived = await move('delivered');
  expect(arrived).toMatchObject({ status: 'delivered', dispatched_at: sent.dispatched_at });
  // No shipment_id was sent, so the route took the last parcel of the list, the one that at(-1)
  // reads here.
  expect((await get('shipments')).at(-1)).toEqual(arrived);
  const { pushes } = await service.control(`GET /__control/world?email=${email}`);
  expect(pushes).toMatchObject(
    ['shipment_dispatched', 'shipment_delivered'].map((event_type) => ({
      ...{ event_type, target_type: 'shipment' },
      payload: { user_id: 'usr_trainer', shipment_id: sent.shipment_id },
    })),
  );
});

test('the invitation code stays the same, whatever the request', async () => {
  const invite = async () => {
    // Each call has a new id, so equal codes cannot come from a repeated request being answered
    // from memory.
    const request = { request_id: randomUUID() };
    return (await service.call('solo', 'POST /referrals/account-v1/invitation', request)).body.share_code;
  };
  const code = await invite();
  expect(await invite()).toBe(code);
  const { body } = await service.call('solo', 'GET /referrals/account-v1/summary');
  expect(body).toMatchObject({ share_code: code, member_activity: { benefit_bps: 0 } });
});
