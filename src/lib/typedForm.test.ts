/*
 * Tests the typed form against an in-memory disk whose writes can be counted or held through its
 * before hook. Both tests start from a restarted app with a member signed in.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';

const SOLO = 'usr_solo';

beforeEach(async () => {
  restartApp();
  await signIn(startService());
});

/** As after a start of the app: call it again after a restart. */
async function openForm() {
  const { createTypedForm } = await import('./typedForm');
  return createTypedForm('levelCheckSets', {
    version: 1,
    maxChars: 1000,
    decode: ({ text }) => ({ text: text as string }),
  });
}

/** The write that is on its way stays there until the result is called. */
function holdWrites() {
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  const begun = new Promise<void>((resolve) => {
    disk.before = ({ kind }) => {
      // Anything but a set passes; a set reports itself through begun and then waits for release.
      if (kind !== 'set') return;
      resolve();
      return held;
    };
  });
  return { begun, release };
}

test('an app killed between two writes has the last one that ended, and a slow disk gets only the newest', async () => {
  const form = await openForm();
  form.keep(SOLO, { text: 'б' });
  await form.read(SOLO);
  const texts: string[] = [];
  disk.before = ({ kind }) => void (kind === 'set' && texts.push('write'));
  // The first of these opens a waiting entry and the other two replace its form, so one write
  // carries the last text.
  for (const text of ['бо', 'бор', 'борщ']) form.keep(SOLO, { text });
  expect(await form.read(SOLO)).toMatchObject({ text: 'борщ' });
  expect(texts).toEqual(['write']);

  const { begun } = holdWrites();
  form.keep(SOLO, { text: 'борщ!' });
  await begun;
  // The held write is never let go, so the new start finds what the last finished write left.
  restartApp();
  disk.before = () => {};
  expect(await (await openForm()).read(SOLO)).toMatchObject({ text: 'борщ' });
});

test('a form that is saved while a write is late stays away, and what is typed after that stays', async () => {
  const form = await openForm();
  const { begun, release } = holdWrites();
  form.keep(SOLO, { text: 'saved' });
  await begun;
  // This one waits behind the held write, so drop has both a begun write and a waiting one to
  // undo.
  form.keep(SOLO, { text: 'saved too' });
  form.drop(SOLO);
  release();
  expect(await form.read(SOLO)).toBeNull();

  form.keep(SOLO, { text: 'saved' });
  form.drop(SOLO);
  // Needs an entry of its own: joined to the write queued before the drop, it would be removed
  // with it.
  form.keep(SOLO, { text: 'new' });
  form.dropIf(SOLO, ({ text }) => text === 'saved');
  expect(await form.read(SOLO)).toMatchObject({ text: 'new' });
});
