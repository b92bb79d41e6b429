import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { completes, readAnnouncement, RECEIPT_EVENTS } from './announcement';

const KEY = 'velmo.announcement-receipts.v1:usr_solo';
const RECEIPT = 'POST /membership/notifications/';

let service: TestService;
let receipts: typeof import('./receipts');

const settle = () => jest.advanceTimersByTimeAsync(10);
const notice = (id: string) => readAnnouncement({ notification_id: id });
const queuedIds = async () => (await receipts.pendingReceipts('usr_solo')).map(({ id }) => id);
const sentIds = () => service.requests(RECEIPT).map(({ path }) => path.split('/')[3]);
const ids = (count: number) => Array.from({ length: count }, (_, index) => `ntf_${index}`);

/** The service knows none of these notices, so it answers 404, which counts as delivered. */
function leaveQueued(count: number) {
  disk.entries.set(KEY, JSON.stringify(ids(count).map((id) => ({ id, event: 'read' }))));
}

async function restart() {
  restartApp();
  receipts = await import('./receipts');
}

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await restart();
  await signIn(service);
});

test.each([
  [undefined, []],
  ['read', ['read']],
  ['acknowledged', ['acknowledged']],
  ['read_or_dismissed', ['read', 'dismissed']],
])('a notice of mode %s is settled by %j', (confirmation_mode, events) => {
  expect(RECEIPT_EVENTS.filter((event) => completes(readAnnouncement({ confirmation_mode }), event))).toEqual(
    events,
  );
});

test('a receipt given twice offline reaches the service once, after a restart', async () => {
  const draft = { email: 'solo', title: 'Собрание', message: 'В пятницу', confirmation_mode: 'read' };
  const published = readAnnouncement(await service.control('POST /__control/notices', draft));
  network.online = false;
  await Promise.all([1, 2].map(() => receipts.recordReceipt('usr_solo', published, 'read')));
  await settle();

  await restart();
  network.online = true;
  await Promise.all([1, 2].map(() => receipts.flushReceipts('usr_solo')));

  expect(service.requests(RECEIPT)).toMatchObject([{ body: { event: 'read' }, status: 200 }]);
  expect(await queuedIds()).toEqual([]);
});

test('a pass sends the oldest twenty', async () => {
  leaveQueued(25);
  await receipts.flushReceipts('usr_solo');
  expect(sentIds()).toEqual(ids(20));
  expect(await queuedIds()).toEqual(ids(25).slice(20));
});

test.each([
  ['is refused', { status: 500 }],
  ['is lost', { lose: 'answer' }],
  ['takes over five seconds', { delayMs: 6000 }],
] as const)('a pass ends at a receipt that %s, and the rest keeps its order', async (_, fault) => {
  leaveQueued(3);
  service.fault(RECEIPT, { skip: 1, ...fault });
  void receipts.flushReceipts('usr_solo');
  await jest.advanceTimersByTimeAsync(10_000);

  expect(sentIds()).toEqual(['ntf_0', 'ntf_1']);
  expect(await queuedIds()).toEqual(['ntf_1', 'ntf_2']);
});

test('a receipt given while another is on its way is kept', async () => {
  leaveQueued(1);
  const answer = service.hold(RECEIPT);
  const pass = receipts.flushReceipts('usr_solo');
  await answer.arrived;
  await receipts.recordReceipt('usr_solo', notice('ntf_new'), 'dismissed');
  answer.release();
  await pass;

  expect(await queuedIds()).toEqual(['ntf_new']);
});

test("once somebody else has signed in, a member's receipts are neither sent nor added to", async () => {
  leaveQueued(3);
  const answer = service.hold(RECEIPT);
  const pass = receipts.flushReceipts('usr_solo');
  await answer.arrived;
  await signIn(service, 'ward');
  answer.release();
  await pass;
  await receipts.recordReceipt('usr_solo', notice('ntf_new'), 'read');
  await settle();

  expect(sentIds()).toEqual(['ntf_0']);
  expect(await queuedIds()).toEqual(['ntf_1', 'ntf_2']);
});

test('a full queue refuses a new receipt, but not one that it holds', async () => {
  network.online = false;
  leaveQueued(120);
  await receipts.recordReceipt('usr_solo', notice('ntf_7'), 'read');
  await expect(receipts.recordReceipt('usr_solo', notice('ntf_7'), 'dismissed')).rejects.toThrow(
    'Сначала синхронизируйте уведомления с сетью.',
  );
  expect(await queuedIds()).toEqual(ids(120));
});

test('a damaged record is passed over, and a failed read does not wipe the queue', async () => {
  const stored = [null, { id: 'local.1', event: 'read' }, { id: 'ntf_0' }, { id: 'ntf_1', event: 'read' }];
  disk.entries.set(KEY, JSON.stringify(stored));
  disk.before = ({ kind, keys }) => {
    if (kind === 'get' && keys.includes(KEY)) throw new Error('database is locked');
  };
  await expect(receipts.recordReceipt('usr_solo', notice('ntf_2'), 'read')).rejects.toThrow();

  disk.before = () => {};
  expect(await queuedIds()).toEqual(['ntf_1']);
});
