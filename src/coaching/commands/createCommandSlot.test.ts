import { eraseLocalData } from '@/lib/accountDeletion/purge';
import { setAuthSession } from '@/lib/session/authSession';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { send as sendToService } from '../transport/send';
import { commandQueue } from './commandQueue';
import { createCommandSlot } from './createCommandSlot';
import { createQueuedCommand } from './queuedCommand';

interface Report {
  request_id: string;
  workout: number;
}

const KEY = 'coaching.report.pending.v1.anna';
const first: Report = { request_id: 'r1', workout: 1 };
const again: Report = { request_id: 'r2', workout: 1 };
const other: Report = { request_id: 'r3', workout: 2 };

let sent: string[];
let answer: () => Promise<string>;

const send = async ({ request_id }: { request_id: string }, owner: string) => {
  sent.push(`${owner} ${request_id}`);
  return answer();
};

const openSlot = () =>
  createCommandSlot<Report, string>({
    key: 'coaching.report.pending.v1.',
    finalStatuses: [409],
    standsFor: (waiting, given) => waiting.workout === given.workout,
    send,
  });

const openQueue = () => commandQueue('bank.v1', send);

const refuse = (status: number) => () => Promise.reject(Object.assign(new Error('Отказ.'), { status }));

const signIn = (userId: string) =>
  setAuthSession({ logged_in: true, email_verified: true, user_id: userId, access_token: 'token' });

beforeEach(async () => {
  sent = [];
  answer = async () => 'done';
  await signIn('anna');
});

test('a waiting command goes out unchanged in place of one it stands for, which the sender learns', async () => {
  const slot = openSlot();
  answer = refuse(503);
  await expect(slot.deliver('anna', first)).rejects.toThrow('Отказ.');
  await expect(slot.deliver('anna', other)).rejects.toThrow('Сначала проверьте его отправку.');
  answer = async () => 'done';
  expect(await slot.deliver('anna', again)).toEqual({ command: first, reply: 'done', isEarlier: true });
  expect(await slot.deliver('anna', async () => other)).toMatchObject({ command: other, isEarlier: false });
  expect(sent).toEqual(['anna r1', 'anna r1', 'anna r3']);
});

test.each([
  ['<!doctype html><title>Wi-Fi</title>', first],
  ['{"error":"late"}', null],
  ['Conflict', null],
  ['', null],
])('only the service refuses a command, no web page does: after %j there waits %j', async (body, waiting) => {
  network.server = async () => new Response(body, { status: 409 });
  answer = async () => String(await sendToService('workouts', {}));
  const slot = openSlot();
  await expect(slot.deliver('anna', first)).rejects.toMatchObject({ status: 409 });
  expect(await slot.pending('anna')).toEqual(waiting);
});

test('a command stays with its owner when another member signs in while it is being stored', async () => {
  const slot = openSlot();
  let release = () => {};
  const begun = new Promise<void>((begin) => {
    disk.before = ({ kind, keys }) => {
      if (kind !== 'set' || !keys.includes(KEY)) return;
      begin();
      return new Promise((resolve) => (release = resolve));
    };
  });
  const outcome = expect(slot.deliver('anna', first)).rejects.toThrow('Аккаунт изменился.');
  await expect(slot.deliver('anna', first)).rejects.toThrow('Запрос уже отправляется.');
  await begun;
  await signIn('boris');
  release();
  await outcome;
  expect(await slot.pending('boris')).toBeNull();
  await expect(slot.pending('anna')).rejects.toThrow('Аккаунт изменился.');

  await signIn('anna');
  expect(await slot.pending('anna')).toEqual(first);
  expect(sent).toEqual([]);
});

test.each(['17', '{"workout":1}', 'half a comma'])(
  'the unreadable command %p is told of once, and gone when the screen opens again',
  async (text) => {
    disk.entries.set(KEY, text);
    const slot = openSlot();
    const openings = await Promise.allSettled([slot.pending('anna'), slot.pending('anna')]);
    expect(openings.map(({ status }) => status)).toEqual(['rejected', 'rejected']);
    await expect(slot.deliver('anna', first)).rejects.toThrow('Не удалось прочитать незавершённый запрос.');
    expect(await slot.pending('anna')).toBeNull();
    expect(await slot.deliver('anna', first)).toMatchObject({ command: first });
  },
);

test('a form says how its command fared, and shows what still waits', async () => {
  const form = createQueuedCommand(openQueue(), 'anna');
  expect(await form.submit(first)).toBeNull();
  form.open();
  await new Promise(setImmediate);

  answer = () => Promise.reject(new TypeError('Network request failed'));
  await form.submit(first);
  expect(form.get()).toMatchObject({
    pending: first,
    busy: false,
    message: expect.stringContaining('связи'),
  });
  answer = refuse(409);
  await form.submit(first);
  expect(form.get()).toMatchObject({ pending: null, message: expect.stringContaining('Данные изменились') });
  answer = async () => 'done';
  expect(await form.submit(other)).toEqual(other);
  expect(form.get()).toMatchObject({ pending: null, message: 'Сохранено.' });
  expect(sent).toHaveLength(3);
});

test('the erasure of an account leaves no command behind, not even one that is being stored', async () => {
  answer = refuse(503);
  await openQueue()
    .deliver('anna', first)
    .catch(() => {});
  const slot = openSlot();
  const late = slot.deliver('anna', first).catch(() => {});
  expect(vault.entries.size).toBe(2);
  await eraseLocalData('anna');
  await late;
  expect([...disk.entries, ...vault.entries]).toEqual([]);
});
