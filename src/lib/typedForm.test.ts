import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import { restartApp } from '@testing/restartApp';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';

const SOLO = 'usr_solo';

let service: TestService;

beforeEach(async () => {
  restartApp();
  service = startService();
  await signIn(service);
});

/** As after a start of the app: call it again after a restart. */
async function openForm(name: 'typedRecipe' | 'typedMemberData' = 'typedRecipe') {
  const { createTypedForm } = await import('./typedForm');
  return createTypedForm(name, {
    version: 1,
    maxChars: 1000,
    decode: ({ text }) => ({ text: text as string }),
  });
}

const everythingStored = () => [...disk.entries.values(), ...vault.entries.values()].join();

/** The write that is on its way stays there until the result is called. */
function holdWrites() {
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  const begun = new Promise<void>((resolve) => {
    disk.before = ({ kind }) => {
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
  for (const text of ['бо', 'бор', 'борщ']) form.keep(SOLO, { text });
  expect(await form.read(SOLO)).toMatchObject({ text: 'борщ' });
  expect(texts).toEqual(['write']);

  const { begun } = holdWrites();
  form.keep(SOLO, { text: 'борщ!' });
  await begun;
  restartApp();
  disk.before = () => {};
  expect(await (await openForm()).read(SOLO)).toMatchObject({ text: 'борщ' });
});

test('a form that is saved while a write is late stays away, and what is typed after that stays', async () => {
  const form = await openForm();
  const { begun, release } = holdWrites();
  form.keep(SOLO, { text: 'saved' });
  await begun;
  form.keep(SOLO, { text: 'saved too' });
  form.drop(SOLO);
  release();
  expect(await form.read(SOLO)).toBeNull();

  form.keep(SOLO, { text: 'saved' });
  form.drop(SOLO);
  form.keep(SOLO, { text: 'new' });
  form.dropIf(SOLO, ({ text }) => text === 'saved');
  expect(await form.read(SOLO)).toMatchObject({ text: 'new' });
});

test.each<[string, () => Promise<unknown>]>([
  ['a sign-out', signOut],
  ["another member's sign-in after a dead token", () => expireAndSignIn('ward')],
])(
  '%s takes a private form out of the secure store, in an app that has not loaded it',
  async (_name, leave) => {
    const form = await openForm('typedMemberData');
    form.keep(SOLO, { text: 'ул. Новая, 1' });
    expect(await form.read(SOLO)).toMatchObject({ text: 'ул. Новая, 1' });
    expect([...disk.entries.values()].join()).not.toContain('Новая');
    expect(everythingStored()).toContain('Новая');

    restartApp();
    await leave();
    expect(everythingStored()).not.toContain('Новая');
    const late = await openForm('typedMemberData');
    late.keep(SOLO, { text: 'поздно' });
    await late.read(SOLO);
    expect(everythingStored()).not.toContain('поздно');
  },
);

async function expireAndSignIn(who: string) {
  const { validateStoredAuthSession } = await import('./session/authSessionService');
  service.refuseTokens('solo', 'token_expired');
  await validateStoredAuthSession();
  expect(everythingStored()).toContain('Новая');
  await signIn(service, who);
}
