import { requestingMarker } from '@/lib/accountDeletion/pendingAccountDeletion.fixture';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const MARKER_KEY = '__dorvak_account_deletion_pending_v1__';

test.beforeEach(async ({ app }) => {
  await app.signInAs('solo');
  await app.store(MARKER_KEY, JSON.stringify(requestingMarker));
});

test('a deletion cut off by the network waits in a banner, and a retry ends at the welcome', async ({
  app,
  page,
}) => {
  await app.goOffline();
  await app.open('/progress');
  await expect(page.getByTestId('account-deletion-status-banner')).toContainText('Нет связи с сервером');
  await page.getByRole('tab', { name: 'Снабжение' }).tap();
  await expect(page).toHaveURL('/supply');

  await app.goOnline();
  await page.getByRole('button', { name: 'Повторить удаление профиля' }).tap();

  await expect(page).toHaveURL('/welcome');
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(0);
  for (const key of [MARKER_KEY, 'velmo.auth.session', 'has_seen_welcome']) {
    expect(await app.stored(key)).toBeNull();
  }
});

test('a deletion that needs a fresh sign-in offers it, readably, and steps aside for it', async ({
  app,
  page,
  service,
}) => {
  service.fault('POST /account-deletion-requests', {
    status: 401,
    code: 'account_deletion_recent_auth_required',
  });
  await app.open('/progress');
  const banner = page.getByTestId('account-deletion-status-banner');
  await expect(banner).toContainText('Подтвердите email кодом из письма');
  await checkScreen(page);
  await app.setTextSize(200);

  await page.getByRole('button', { name: 'Подтвердить email для удаления профиля' }).tap();

  await expect(page).toHaveURL('/auth/email?returnTo=account_deletion');
  await expect(banner).toBeHidden();
});
