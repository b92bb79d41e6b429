/*
 * Walks a newcomer through the welcome screen at double text size: reading one document, accepting
 * all three, landing on the profile and reopening the app. Along the way it records which scripts
 * carry the legal text, to prove that they load on demand. The app is never put back online, so
 * all of this must work offline.
 */
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

test('a newcomer with large text reads a document, accepts all three and is not welcomed again', async ({
  app,
  page,
}) => {
  const legalScripts: string[] = [];
  // Listens before the app opens, so that early scripts are seen too. A response whose body can't
  // be read counts as empty.
  page.on('response', async (response) => {
    const text = await response.text().catch(() => '');
    if (text.includes('14 рабочих дней')) legalScripts.push(response.url());
  });
  await app.goOffline();
  await app.setTextSize(200);
  await app.open();
  await expect(page.getByRole('heading', { name: 'Система ведёт тебя' })).toBeVisible();
  const start = page.getByRole('button', { name: 'Начать настройку' });
  await checkScreen(page);
  expect(legalScripts, 'the documents load only when one is opened').toEqual([]);

  const lastDocument = page.getByRole('link', { name: 'Положение о бета-тестировании' });
  await lastDocument.click();
  const reader = page.getByRole('dialog', { name: 'Положение об открытом бета-тестировании' });
  // The wheel scrolls what lies under the mouse, so the pointer is first moved over the document.
  await reader.getByRole('heading', { name: '1. Общие положения' }).hover();
  await checkScreen(page);
  // Scrolls again and again until the last chapter is in the page, allowing 200 ms for each try.
  await expect(async () => {
    await page.mouse.wheel(0, 3000);
    await expect(reader.getByText('14. Заключительные положения')).toBeAttached({ timeout: 200 });
  }).toPass({ intervals: [0] });
  expect(legalScripts).toHaveLength(1);
  await reader.getByRole('button', { name: 'Понятно' }).click();
  await expect(reader).toBeHidden();
  await expect(page.getByRole('checkbox', { checked: false })).toHaveCount(3);

  const privacy = page.getByRole('checkbox', { name: 'Принимаю Политику конфиденциальности' });
  await page.getByRole('checkbox', { name: 'Принимаю Пользовательское соглашение' }).click();
  await privacy.click();
  // Two of three are not enough, and taking one back after the third disables the button again.
  await expect(start).toBeDisabled();
  await page.getByText('Принимаю', { exact: true }).last().click();
  await expect(start).toBeEnabled();
  await privacy.click();
  await expect(start).toBeDisabled();
  await privacy.click();
  // The second tap of a double tap must not meet the tabs, which take the button's place.
  const { x, y } = (await start.boundingBox()) ?? { x: 0, y: 0 };
  // Fixed coordinates, since a locator would look for the button again on the second tap.
  await page.touchscreen.tap(x + 20, y + 20);
  await page.touchscreen.tap(x + 20, y + 20);

  await expect(page).toHaveURL('/profile');
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(1);
  await expect(page.getByText('Система ведёт тебя')).toHaveCount(0);
  await checkScreen(page);

  await app.open();
  await expect(page.getByRole('tab', { name: 'Сегодня', selected: true })).toBeVisible();
});
