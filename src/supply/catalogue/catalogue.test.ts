import { MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { refreshMembershipStatus } from '@/lib/membership/heldMembership';
import { clearMemberData } from '@/lib/session/memberData';
import { network } from '@/platform/http.memory';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createSupplyCatalog } from './createSupplyCatalog';
import { checkSupplyStanding, standingIn, supplyStanding } from './supplyStanding';

const CATALOG = 'GET /supply/catalog';
const READINESS = 'GET /membership/readiness/me';

let service: TestService;

beforeEach(async () => {
  await clearMemberData('erasure');
  jest.useFakeTimers();
  service = startService();
});

/** A read that fails is sent once more after a pause. */
async function finish(...work: Promise<unknown>[]) {
  await jest.advanceTimersByTimeAsync(5 * SECOND_MS);
  await Promise.all(work);
}

const titles = ({ get }: ReturnType<typeof createSupplyCatalog>) => {
  const state = get();
  return state.kind === 'ready' ? state.programs.map(({ title }) => title) : state.kind;
};

test('the kept catalogue spares the request for a quarter of an hour, and outlives a failed one', async () => {
  await finish(createSupplyCatalog().open());
  jest.advanceTimersByTime(14 * MINUTE_MS);
  const catalog = createSupplyCatalog();
  await finish(catalog.open());
  expect(titles(catalog)).toContain('Белковый модуль');
  expect(service.requests(CATALOG)).toHaveLength(1);

  jest.advanceTimersByTime(MINUTE_MS);
  service.fault(CATALOG, { status: 500 });
  await finish(catalog.open());
  expect(service.requests(CATALOG)).toHaveLength(2);
  expect(titles(catalog)).toContain('Белковый модуль');
});

test('a first load that fails says why, and trying again while it runs sends nothing more', async () => {
  const catalog = createSupplyCatalog();
  network.online = false;
  await finish(catalog.open());
  expect(catalog.get()).toMatchObject({ text: expect.stringMatching(/^Нет связи с сервером/) });

  network.online = true;
  service.fault(CATALOG, { status: 500, body: 'Internal Server Error' });
  await finish(catalog.refresh());
  expect(catalog.get()).toEqual({ kind: 'failed', text: 'HTTP 500' });

  service.tamper(CATALOG, () => ({ ok: false }), { times: 1 });
  await finish(catalog.refresh());
  expect(catalog.get()).toMatchObject({ text: 'Некорректный ответ каталога' });

  const sent = service.requests(CATALOG).length;
  await finish(catalog.refresh(), catalog.refresh());
  expect(titles(catalog)).toHaveLength(4);
  expect(service.requests(CATALOG)).toHaveLength(sent + 1);
});

test('a member is asked about once in five minutes, and keeps their standing through an outage', async () => {
  const standing = () => standingIn(supplyStanding.get());
  await signIn(service);
  await finish(checkSupplyStanding());
  await finish(checkSupplyStanding());
  expect(standing()).toBe('member');
  expect(service.requests(READINESS)).toHaveLength(1);

  jest.advanceTimersByTime(5 * MINUTE_MS);
  service.fault(READINESS, { status: 500 });
  await finish(checkSupplyStanding());
  expect(standing()).toBe('member');

  service.fault(READINESS, { status: 403 });
  await finish(checkSupplyStanding());
  expect(standing()).toBe('membership_status');

  await signOut();
  expect(standing()).toBeNull();
  await finish(checkSupplyStanding());
  expect(standing()).toBe('complete_profile');
});

test('what another screen has found out about the membership holds here at once', async () => {
  await signIn(service);
  await finish(refreshMembershipStatus('usr_solo'));
  await finish(checkSupplyStanding());

  await service.control('POST /__control/membership', { email: 'solo', state: 'application_submitted' });
  await finish(refreshMembershipStatus('usr_solo'));
  await finish(checkSupplyStanding());
  expect(standingIn(supplyStanding.get())).toBe('membership_status');
});
