import type { Page } from '@playwright/test';
import { MINUTE_MS } from '@/lib/clock';
import { readRecord, readRecords } from '@/lib/read';
import { checkScreen } from './support/checks';
import { expect, test } from './support/journey';
import { PHONE } from './support/phone';

const ANNA = 'anna@example.ru';
const KEYBOARD_HEIGHT = 350;

function signInForm(page: Page) {
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  async function expectAlert(text: string) {
    const alert = page.getByRole('dialog').filter({ hasText: text });
    await alert.getByRole('button').click();
    await expect(alert).toBeHidden();
  }
  return {
    email: page.getByRole('textbox', { name: 'Email' }),
    code: page.getByRole('textbox', { name: 'Код из письма' }),
    button,
    expectAlert,
    async press(name: string, answer: string) {
      await button(name).click();
      await expectAlert(answer);
    },
  };
}

test.beforeEach(async ({ app, page }) => {
  await app.store('has_seen_welcome', 'true');
});

test('a guest sent to sign in on the way to a purchase is back on the item with their choice', async ({
  app,
  page,
  service,
}) => {
  const form = signInForm(page);
  const choice = {
    selectedTierId: 't2',
    rulesAccepted: '1',
    retainedPickupPointsJson: '[{"title":"Мира, 5"}]',
  };
  const from = { returnTo: 'supply_item', returnProgramId: 'p1', returnItemId: 'i7' };
  await app.open(`/auth/email?${new URLSearchParams({ ...from, ...choice })}`);

  await form.email.fill(' Anna@Example.ru ');
  await form.press('Получить код', 'Проверь почту.');
  await form.code.fill(service.code(ANNA));
  await form.press('Войти', 'Вход выполнен.');

  await expect(page).toHaveURL(/\/supply\/p1\/item\/i7\?/);
  expect(Object.fromEntries(new URL(page.url()).searchParams)).toMatchObject(choice);
  await expect(form.email).toHaveCount(0);
  await expect(page.getByRole('tablist', { includeHidden: true })).toHaveCount(1);
  expect(service.requests('POST /auth/email').map(({ body }) => body)).toMatchObject([
    { email: ANNA },
    { email: ANNA, user_id: await app.stored('velmo.deviceId') },
  ]);

  async function anonymousSteps() {
    await app.passTime(MINUTE_MS);
    const steps = service
      .requests('POST /journey/events')
      .flatMap(({ body }) => readRecords(readRecord(body).events))
      .filter(({ kind }) => kind === 'registration_step');
    return [...new Set(steps.map(({ step, outcome }) => `${step} ${outcome}`))];
  }
  await expect
    .poll(anonymousSteps)
    .toEqual([
      'email_request started',
      'email_request succeeded',
      'email_confirm started',
      'email_confirm succeeded',
    ]);
});

test('somebody in a hurry is told what went wrong each time, loses nothing typed and gets in', async ({
  app,
  page,
  service,
}) => {
  const form = signInForm(page);
  await app.open('/auth/email');
  await form.email.fill(ANNA);
  await app.goOffline();
  await form.press('Получить код', 'Нет связи с сервером.');
  await app.goOnline();
  await form.press('Получить код', 'Проверь почту.');

  await expect(form.code).toBeFocused();
  await page.keyboard.type('000000');
  await form.press('Войти', 'Неверный код.');
  await expect(form.code).toHaveValue('000000');

  await form.code.fill(service.code(ANNA));
  await app.toBackground();
  await app.passTime(11 * MINUTE_MS);
  await app.toForeground();
  await expect(form.email).toHaveValue(ANNA);
  await expect(form.code).toHaveValue(service.code(ANNA));
  await form.press('Войти', 'Код устарел.');

  await form.press('Отправить код заново', 'Проверь почту.');
  service.fault('POST /auth/email/request-code', { status: 429, body: { detail: 'Подождите минуту.' } });
  await form.press('Отправить код заново', 'Подождите минуту.');

  // What is pasted takes the place of the old code.
  await expect(form.code).toBeFocused();
  // The wrong code is selected a moment after the focus has come.
  await expect(form.code).toHaveJSProperty('selectionStart', 0);
  await page.keyboard.insertText(service.code(ANNA).replace(/(...)(...)/, ' $1\u00A0$2 '));
  await expect(form.code).toHaveValue(service.code(ANNA));
  await page.keyboard.press('Enter');
  await form.expectAlert('Вход выполнен.');
  await expect(page).toHaveURL('/profile');
});

test('with large text the code field and the main button stay above the keyboard', async ({ app, page }) => {
  const form = signInForm(page);
  await app.setTextSize(200);
  await app.open('/auth/email');
  await expect(form.email).toBeFocused();
  await form.email.fill(ANNA);
  await form.press('Получить код', 'Проверь почту.');
  await expect(form.code).toBeFocused();
  await expect(form.code).toHaveAttribute('autocomplete', 'one-time-code');

  await page.setViewportSize({ ...PHONE.viewport, height: PHONE.viewport.height - KEYBOARD_HEIGHT });

  await expect(form.code).toBeInViewport({ ratio: 1 });
  await expect(form.button('Войти')).toBeInViewport({ ratio: 1 });
  await checkScreen(page);
});
