/*
 * Adds water online, then restarts the app offline, so that the day can come only from storage.
 */
import { test } from './support/walk';

test('the day and its water are there after a restart without a connection', async ({ phone }) => {
  await phone.signInAs('solo');
  phone.open();
  await phone.tap(/^\+250 мл/);
  await phone.sees(/^250$/);
  await phone.settle();

  phone.goOffline();
  phone.open();
  await phone.sees(/2380 ккал/);
  await phone.sees(/^250$/);
});
