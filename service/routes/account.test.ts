/*
 * Tests the life of an account over the service's own endpoints: signing in by a mailed code,
 * changing the address, erasing at once and deleting by request. Each test gets a fresh service
 * whose clock stands at 09:00 UTC until the test moves it. A null caller sends no token, so what
 * such a call needs has to be in its body, path or explicit headers.
 */
import { randomUUID } from 'node:crypto';
import { startService, type TestService } from '@testing/startService';

const GUEST_ID = 'u_m85p1c00_a1b2c3';

let service: TestService;
beforeEach(() => {
  service = startService({ now: '2025-03-12T09:00:00Z' });
});

/**
 * The code is read from the service while the confirmation is built, so the request for it has to
 * be finished first. The device's id is only a proposal: the account in the answer may have
 * another.
 */
async function signInByCode(email: string, deviceUserId: string) {
  await service.call(null, 'POST /auth/email/request-code', { email, purpose: 'login' });
  const confirmation = { email, purpose: 'login', code: service.code(email), user_id: deviceUserId };
  return (await service.call(null, 'POST /auth/email/confirm-code', confirmation)).body;
}

test('a newcomer takes over a free guest id, and never an id that belongs to somebody', async () => {
  expect((await service.call(null, `GET /profile/${GUEST_ID}`)).body).toEqual({ exists: false });
  expect((await signInByCode('anna@mail.example', GUEST_ID)).account.user_id).toBe(GUEST_ID);
  // The same read that said "exists: false" now gets 401, because the id belongs to an account and
  // the call has no token.
  expect((await service.call(null, `GET /profile/${GUEST_ID}`)).status).toBe(401);

  expect((await signInByCode('boris@mail.example', GUEST_ID)).account.user_id).not.toBe(GUEST_ID);
  expect((await signInByCode('vera@mail.example', 'usr_solo')).account.user_id).not.toBe('usr_solo');
});

test('a change of address keeps the account, and takes neither a foreign address nor a code for signing in', async () => {
  const change = { email: 'new@mail.example', purpose: 'change_email' };
  const request = (body: object) => service.call('solo', 'POST /auth/email/request-code', body);
  const confirm = () =>
    service.call('solo', 'POST /auth/email/confirm-code', { ...change, code: service.code(change.email) });
  expect((await request({ ...change, email: 'ward@velmolab.example' })).status).toBe(409);
  // The code requested here is meant for signing in, so confirming it as a change of address gives
  // 400. A new code for the right purpose is needed below.
  await request({ ...change, purpose: 'login' });
  expect((await confirm()).status).toBe(400);

  await request(change);
  expect((await confirm()).body).toMatchObject({
    account: { user_id: 'usr_solo', account_id: 'acc_solo', email: change.email },
    account_created: false,
  });
});

test('after everything is erased, the address gets a new account', async () => {
  // Without a token nothing is erased, and the refusal's detail is a bare text instead of a record
  // with a code.
  expect((await service.call(null, 'POST /dev/user/delete-me-hard')).body).toEqual({
    detail: 'user_auth_required',
  });
  await service.call('solo', 'POST /dev/user/delete-me-hard');
  expect(await signInByCode('solo@velmolab.example', GUEST_ID)).toMatchObject({
    account: { user_id: GUEST_ID },
    account_created: true,
  });
});

test('a deletion needs a recent sign-in, ends every token, and still reports its status', async () => {
  const request = {
    request_id: `ader_${randomUUID()}`,
    reason_code: 'user_requested_account_erasure',
    confirmation_version: 'account_erasure_v1',
  };
  // Signed in at 09:00, before the clock moves. At 10:00 this token is an hour old, beyond the 15
  // minutes a new deletion allows, yet still good enough to be recognised.
  const oldToken = { Authorization: `Bearer ${service.signIn('solo').auth.access_token}` };
  service.world.clock.set('2025-03-12T10:00:00Z');
  const stale = await service.call(null, 'POST /account-deletion-requests', request, oldToken);
  expect(stale.body.detail.code).toBe('account_deletion_recent_auth_required');

  // The receipt uses up 'submitted', the first check 'processing' and the second 'completed',
  // which then stays for the third.
  await service.control('POST /__control/deletion-statuses', {
    statuses: ['submitted', 'processing', 'completed'],
  });
  const receipt = (await service.call('solo', 'POST /account-deletion-requests', request)).body;
  // The repeat has to equal the receipt in its status too, so it must not move the deletion on.
  expect((await service.call('solo', 'POST /account-deletion-requests', request)).body).toEqual(receipt);

  const check = async () =>
    (await service.call(null, 'POST /account-deletion-requests/status', receipt)).body;
  expect([await check(), await check(), await check()]).toEqual([
    { status: 'processing', auth_revoked: false },
    { status: 'completed', auth_revoked: true },
    { status: 'completed', auth_revoked: true },
  ]);
  // Completion removed the member, so even a token issued before the request finds no user.
  const session = await service.call(null, 'GET /auth/email/session', undefined, oldToken);
  expect(session.body.detail.code).toBe('user_not_registered');
});
