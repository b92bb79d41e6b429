import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { requestJson } from './api/requestJson';
import { createResource } from './resource';
import { removeAuthSessionStorage } from './session/authSession';

const NOTES = 'GET /strength/goal/me';

async function setUp() {
  const service = startService();
  await signIn(service);
  const notes = createResource(async (asker) => (await requestJson('/strength/goal/me', asker)).notes);
  const loadWith = (text: string) => {
    service.fault(NOTES, { body: { notes: text } });
    return notes.load();
  };
  /** Begins a load, and gives the way to answer it. */
  async function slowLoad() {
    const held = service.hold(NOTES);
    const load = notes.load();
    await held.arrived;
    return (text: string) => (held.release(Response.json({ notes: text })), load);
  }
  return { service, notes, loadWith, slowLoad };
}

test('a first failure is shown, a later one leaves the value on screen', async () => {
  const { service, notes, loadWith } = await setUp();
  service.fault(NOTES, { status: 500 });
  expect(await notes.load()).toMatchObject({ kind: 'failed', error: { status: 500 } });

  const retry = loadWith('творог');
  expect(notes.get()).toEqual({ kind: 'loading' });
  await retry;
  service.fault(NOTES, { status: 500 });
  expect(await notes.load()).toMatchObject({ kind: 'ready', value: 'творог', refreshError: { status: 500 } });
  expect(await loadWith('кефир')).toEqual({ kind: 'ready', value: 'кефир' });
});

test('a late answer replaces neither a newer one nor a change, and the load that a change overtook is made again', async () => {
  const { service, notes, loadWith, slowLoad } = await setUp();
  const answerFirst = await slowLoad();
  await loadWith('творог');
  expect(await answerFirst('старое')).toBeNull();

  const answerSecond = await slowLoad();
  const third = service.hold(NOTES);
  await notes.change(
    async () => 'кефир',
    (value, added) => `${value}, ${added}`,
  );
  await answerSecond('старое');
  expect(notes.get()).toEqual({ kind: 'ready', value: 'творог, кефир' });

  await third.arrived;
  const changed = new Promise<void>((resolve) => notes.subscribe(resolve));
  third.release(Response.json({ notes: 'творог, чай, кефир' }));
  await changed;
  expect(notes.get()).toEqual({ kind: 'ready', value: 'творог, чай, кефир' });
});

test("nothing of a member's is shown once they have left", async () => {
  const { service, notes, loadWith, slowLoad } = await setUp();
  await loadWith('творог');
  const answer = await slowLoad();
  const heard = jest.fn();
  notes.subscribe(heard);

  await signOut();
  expect(heard).toHaveBeenCalled();
  await answer('кефир');
  expect(notes.get()).toEqual({ kind: 'loading' });

  await signIn(service);
  await loadWith('творог');
  const handOver = () => signIn(service, 'family').then(() => loadWith('чай'));
  await notes.change(handOver, () => 'кефир');
  expect(notes.get()).toEqual({ kind: 'ready', value: 'чай' });

  const send = jest.fn(async () => {});
  const refused = expect(notes.change(send, () => 'кефир')).rejects.toThrow('Аккаунт сменился');
  await Promise.all([removeAuthSessionStorage(), refused]);
  expect(send).not.toHaveBeenCalled();
});
