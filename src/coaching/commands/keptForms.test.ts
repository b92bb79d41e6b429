import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { disk } from '@/platform/keyValueStore.memory';
import { enteredIn, forgetForm, keepForm } from './keptForms';

const place = { owner: 'usr_solo', object: 'report w1', revision: 3 };

test('what was entered comes back for the same member and state of the object only, and never meets the disk', async () => {
  const service = startService();
  await signIn(service);
  keepForm(place, { note: 'Тяжело' });
  expect(enteredIn({ ...place })).toEqual({ note: 'Тяжело' });
  expect(enteredIn({ ...place, owner: 'usr_ward' })).toBeUndefined();
  expect(enteredIn({ ...place, revision: 4 })).toBeUndefined();
  forgetForm({ ...place, revision: 2 });
  expect(enteredIn(place)).toBeDefined();
  forgetForm(place);
  expect(enteredIn(place)).toBeUndefined();

  keepForm(place, { note: 'Тяжело' });
  expect([...disk.entries.values()].join()).not.toContain('Тяжело');
  await signOut();
  expect(enteredIn(place)).toBeUndefined();
});
