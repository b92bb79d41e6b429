import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createRecipientForm } from './createRecipientForm';

const READINESS = 'GET /membership/readiness/me';

async function openForm(initial: Parameters<typeof createRecipientForm>[0]) {
  const service = startService();
  await signIn(service);
  return { service, form: createRecipientForm(initial) };
}

test('what an order doesn’t say of its recipient comes from the profile', async () => {
  const { form } = await openForm({ initialPhone: '+7' });
  expect(form.get()).toEqual({ fullName: '', phone: '+7' });
  await form.loadDefaults();
  expect(form.get()).toEqual({ fullName: 'Алексей', phone: '+7 900 000-01-01' });
});

test('a complete recipient is not looked up', async () => {
  const { form, service } = await openForm({ initialFullName: ' Пётр ', initialPhone: '89991234567' });
  await form.loadDefaults();
  expect(form.get()).toEqual({ fullName: 'Пётр', phone: '+7 999 123-45-67' });
  expect(service.requests(READINESS)).toEqual([]);
});

test('a late profile doesn’t overwrite what is being typed', async () => {
  const { form, service } = await openForm({});
  const answer = service.hold(READINESS);
  const defaults = form.loadDefaults();
  await answer.arrived;
  form.typePhone('89991234567');
  answer.release();
  await defaults;
  expect(form.get()).toEqual({ fullName: '', phone: '+7 999 123-45-67' });
});
