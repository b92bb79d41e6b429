import { network } from '@/platform/http.memory';
import { restartApp } from '@testing/restartApp';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';

const read = async (userId = 'usr_solo') =>
  (await import('./heldMembership')).refreshMembershipProfile(userId);

test('offline a member stays one, after a restart too, but no personal data were stored', async () => {
  await signIn(startService());
  const { value } = await read();
  network.online = false;
  expect(await read()).toEqual({ value, answered: false });

  await restartApp();
  expect((await read()).value).toMatchObject({
    membership: { member_id: '101' },
    profile: { full_name: '', phone: '' },
  });
});

test('an outage takes nobody’s membership', async () => {
  const service = startService();
  await signIn(service);
  const { value } = await read();
  service.fault('GET /membership/profile', { status: 500, body: '<html>Bad gateway</html>' });
  expect(await read()).toEqual({ value, answered: false });
});

test('a refusal counts, and the next member inherits nothing', async () => {
  const service = startService();
  await signIn(service);
  await read();
  await signIn(service, 'ward');
  network.online = false;
  expect([(await read()).value, (await read('usr_ward')).value]).toEqual([null, null]);

  network.online = true;
  await read('usr_ward');
  service.fault('GET /membership/profile', { status: 403 });
  expect(await read('usr_ward')).toEqual({ value: null, answered: true });
});
