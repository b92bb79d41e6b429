import { disk } from '@/platform/keyValueStore.memory';
import { vault } from '@/platform/secureStore.memory';
import {
  clearProfileRegistrationDraft,
  handOverRegistrationDraft,
  loadProfileRegistrationDraft,
  saveProfileRegistrationDraft,
} from './registrationDraft';

const PRIVATE_KEY = 'velmo.profile.registration.private.v1';
const FITNESS_KEY = 'velmo.profile.registration.fitness.v1';

test('a name stays in the plain store only while there is no secure one', async () => {
  const draft = { fullName: 'Иванова Анна', weight: '64,5' };
  vault.available = false;
  await saveProfileRegistrationDraft(draft);
  expect(await loadProfileRegistrationDraft()).toMatchObject(draft);

  vault.available = true;
  await saveProfileRegistrationDraft(draft);
  expect([...disk.entries.values()].join()).not.toContain('Анна');
  expect(await loadProfileRegistrationDraft()).toMatchObject(draft);
});

test('a broken part counts as missing', async () => {
  vault.entries.set(PRIVATE_KEY, '{"fullNa');
  expect(await loadProfileRegistrationDraft()).toBeNull();
  disk.entries.set(FITNESS_KEY, '{"gen');
  expect(await loadProfileRegistrationDraft()).toMatchObject({
    fullName: '',
    mealsPerDay: 4,
    returning: 'none',
  });
});

test('a slow write does not bring back a cleared draft', async () => {
  vault.before = ({ kind }) => (kind === 'set' ? new Promise((done) => setTimeout(done, 10)) : undefined);
  await Promise.all([saveProfileRegistrationDraft({ fullName: 'Анна' }), clearProfileRegistrationDraft()]);
  expect(await loadProfileRegistrationDraft()).toBeNull();
});

test.each([
  ['a guest’s draft goes into the account they create', '', true, 'usr_anna'],
  ['a guest’s draft stays out of an account that existed', '', false, undefined],
  ['a member finds their own draft', 'usr_anna', false, 'usr_anna'],
  ['a member’s draft reaches nobody else', 'usr_solo', true, undefined],
])('%s', async (_, claimedUserId, isNewAccount, owner) => {
  await saveProfileRegistrationDraft({ fullName: 'Анна', claimedUserId });
  await handOverRegistrationDraft('usr_anna', isNewAccount);
  expect((await loadProfileRegistrationDraft())?.claimedUserId).toBe(owner);
});

test('a member’s name that has outlasted the rest of the draft reaches nobody else', async () => {
  await saveProfileRegistrationDraft({ fullName: 'Анна', claimedUserId: 'usr_anna' });
  disk.entries.delete(FITNESS_KEY);
  await handOverRegistrationDraft('usr_solo', true);
  expect(await loadProfileRegistrationDraft()).toBeNull();
});

test.each([
  ['the name', PRIVATE_KEY, ['height']],
  ['the rest', FITNESS_KEY, ['name']],
])('a draft that has lost %s claims no edit there', async (_, lostKey, editedFields) => {
  const draft = {
    fullName: 'Анна',
    height: '168',
    claimedUserId: 'usr_anna',
    editedFields: ['name', 'height'],
  };
  await saveProfileRegistrationDraft(draft);
  vault.entries.delete(lostKey);
  disk.entries.delete(lostKey);
  expect(await loadProfileRegistrationDraft()).toMatchObject({ editedFields });
});
