import { personalPurchase } from '@/lib/mutationOutbox/mutations.fixture';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

type Outbox = typeof import('@/lib/mutationOutbox/runtime');

test('a newcomer is welcomed, also without a connection, and the tabs do not lie behind', async ({
  app,
  page,
}) => {
  await app.store('has_seen_welcome', 'TRUE');
  await app.goOffline();
  await app.open();

  await expect(page).toHaveURL('/welcome');
  await expect(page.getByRole('heading').first()).toBeVisible();
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(0);
});

test('a member starts without a network, and the app catches up by itself when it is back', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.goOffline();
  const outbox = await app.load<Outbox>('src/lib/mutationOutbox/runtime');
  await outbox.evaluate(({ enqueueMutation }, change) => enqueueMutation(change), personalPurchase());
  await app.open();

  await expect(page.getByRole('tab', { name: 'Сегодня', selected: true })).toBeVisible();
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(1);
  // Until the outbox's pauses have grown to minutes.
  await expect
    .poll(async () => {
      await app.passTime(34_000);
      return app.stored('dorvak:mutation-outbox:v1:usr_solo');
    })
    .toMatch(/"attempt_count":[4-9]/);
  await page.getByRole('tab', { name: 'Прогресс' }).tap();
  await expect(page.getByRole('heading', { name: 'Прогресс' })).toBeVisible();
  await expect(page.getByRole('dialog').or(page.getByRole('alert'))).toHaveCount(0);
  await checkScreen(page);

  Object.assign(service.member('solo').profile?.basic ?? {}, { weight: 91.5 });
  await app.goOnline();

  await expect.poll(() => app.stored('velmo.profileData')).toContain('"weight":91.5');
  await expect.poll(() => service.requests('PUT /nutrition/shopping-list/week/item')).toHaveLength(1);
});

test('the tabs do not wait for a service that never answers', async ({ app, page, service }) => {
  await app.signInAs('solo');
  service.intercept('GET /', () => new Promise(() => {}), { times: 1000 });
  await app.open();
  await expect(page.getByRole('tab', { name: 'Сегодня' })).toBeVisible({ timeout: 4000 });
});

test('when the session ends, every screen is dropped and the app starts over', async ({
  app,
  page,
  service,
}) => {
  await app.signInAs('solo');
  await app.open('/profile');
  const account = page.getByRole('button', { name: /^Аккаунт и доступ.*solo@/ });
  await expect(account).toBeVisible();

  service.refuseTokens('solo', 'token_expired');
  await app.toBackground();
  await app.passTime(61_000);
  await app.toForeground();

  await expect(page.getByRole('tab', { name: 'Сегодня', selected: true })).toBeVisible();
  await expect(page.getByText('solo@velmolab.example')).toHaveCount(0);
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(1);
});

test('a link to a page, or to none, leaves a way to the tabs', async ({ app, page }) => {
  await app.signInAs('solo');
  const today = page.getByRole('tab', { name: 'Сегодня', selected: true });

  await app.open('/more/support');
  await page.getByRole('button', { name: 'Назад' }).tap();
  await expect(today).toBeVisible();

  await app.setTextSize(200);
  await app.open('/no/such/page');
  await expect(page.getByText('Такой страницы нет')).toBeVisible();
  await checkScreen(page);
  await page.getByRole('button', { name: 'На главную' }).tap();
  await expect(today).toBeVisible();
});
