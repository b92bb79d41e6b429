/*
 * Drives the body input screen from typed measurements to the stored result, then checks two
 * simpler screens. The first journey enters a chest girth, attaches two photos, requests the
 * analysis and compares the screen with the member's record in the service. The second only needs
 * a signed-in member and checks what happens when sending without photos.
 */
import { join } from 'node:path';
import { photoRunsOf } from '@service/world/progress/photoRuns';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';

const PHOTO = join(__dirname, '../assets/brand/icon.png');

test('a member measures themselves before the plan starts, and two photos tell their body fat', async ({
  app,
  page,
  service,
}) => {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const chest = page.getByRole('textbox', { name: 'Обхват грудь, сантиметры' });
  service.member().planStartDay = null;
  await app.signInAs('solo');
  await app.open('/screens/BodyInputScreen');
  // The comma is a decimal separator here: "103,5" has to show as "103.5" and reach the service as
  // the number 103.5, which the last photo run confirms below.
  await chest.fill('103,5');
  await expect(chest).toHaveValue('103.5');
  await checkScreen(page, { inSight: [chest, button('Сохранить замеры')] });

  await expect(button('Отправить на анализ')).toBeDisabled();
  for (const side of ['Фото спереди', 'Фото сбоку']) {
    // The wait for the chooser starts before the tap; started afterwards, it could miss the event
    // and hang.
    const [chooser] = await Promise.all([page.waitForEvent('filechooser'), button(side).tap()]);
    await chooser.setFiles(PHOTO);
    // A chosen photo changes the button's accessible name, and since names match exactly, the old
    // name no longer finds it.
    await expect(button(`${side}: выбрано`)).toBeVisible();
  }
  await button('Отправить на анализ').tap();
  await expect(page.getByText(/Жир по данным AI: \d/)).toBeVisible();
  await checkScreen(page);
  expect(photoRunsOf(service.member()).at(-1)?.body.chest_cm).toBe(103.5);
  await button('Приступим').tap();
  await expect(page).toHaveURL(/\/plan$/);
});

test('two plain pages show the last analysis and send photos for a new one', async ({ app, page }) => {
  await app.signInAs('solo');
  await app.open('/screens/ProfileScreen');
  await expect(page.getByText('Профиль: usr_solo')).toBeVisible();
  await checkScreen(page);

  await app.open('/screens/UploadScreen');
  await page.getByRole('button', { name: 'Отправить' }).tap();
  await expect(page.getByText('Пожалуйста, выбери оба фото')).toBeVisible();
  await page.getByRole('button', { name: 'Понятно' }).tap();
  await checkScreen(page);
});
