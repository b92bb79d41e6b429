/*
 * Ticks a purchase online, then restarts the app offline, once for each account.
 */
import { expect, test } from './support/walk';

for (const who of ['solo', 'family']) {
  test(`${who} ticks a purchase, and a link opens the list without a connection`, async ({
    phone,
    service,
  }) => {
    await phone.signInAs(who);
    phone.open('/plan');
    await phone.tap(/^Закупка/);
    await phone.tap(/Овсяные хлопья/);
    await expect.poll(() => service.requests('PUT /')).toHaveLength(1);
    await phone.tap(/^Действия: /);
    await phone.sees(/^Изменить остаток/);
    await phone.back();
    // The app must finish its work before the connection goes: the restarted app has only what was
    // stored by then.
    await phone.settle();

    phone.goOffline();
    phone.open('/plan/shopping-week');
    await phone.sees(/1 (\/|из) \d\d/);
    await phone.back();
    await phone.sees(/Закупка/);
  });
}
