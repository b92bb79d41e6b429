import { signIn, signOut } from '@testing/signIn';
import { startService } from '@testing/startService';
import { restartApp } from '@testing/restartApp';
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

test('bank details outlive an app that closed behind the bank’s, and go with their save or their member', async () => {
  const service = startService();
  await signIn(service);
  const details = { bik: '044525225' };
  /** As the form opens after the app was closed. Recalling it again waits for what is being written. */
  async function afterRestart() {
    restartApp();
    const [forms, { typedShareReturn: onDisk }] = await Promise.all([
      import('./keptForms'),
      import('./typedForms'),
    ]);
    const place = { owner: 'usr_solo', object: 'share return', revision: 2, onDisk };
    await forms.recallForm(place);
    return { ...forms, place, entered: forms.enteredIn(place) };
  }

  const first = await afterRestart();
  first.keepForm(first.place, { details, prepared: { request_id: '1' } });
  await first.recallForm(first.place);
  const second = await afterRestart();
  expect(second.entered).toEqual({ details });
  second.forgetForm(second.place);
  await second.recallForm(second.place);
  const third = await afterRestart();
  expect(third.entered).toBeUndefined();
  third.keepForm(third.place, { details });
  await third.recallForm(third.place);
  await signOut();
  await signIn(service);
  expect((await afterRestart()).entered).toBeUndefined();
});
