import type { Page } from '@playwright/test';
import { pause } from '@/lib/clock';
import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { watchLongTasks } from '../longTasks';
import type { SlowPhone } from '../slowPhone';

const ITEMS = /Состав приёма/;
const SETTLING_MS = 3000;

const button = (page: Page, name: RegExp) => page.getByRole('button', { name }).first();

/** From here on the app has all it will get, and has come to rest. */
async function startWithoutNetwork({ app, timeStart }: SlowPhone, route: string, text: RegExp) {
  await app.signInAs('solo');
  await timeStart(route, text);
  await pause(SETTLING_MS);
  await app.goOffline();
  await timeStart(route, text);
  await pause(SETTLING_MS);
}

async function fromToday(phone: SlowPhone) {
  await startWithoutNetwork(phone, '/', /СЕЙЧАС/);
  return { open: await phone.timeTap(button(phone.page, /СЕЙЧАС/), ITEMS) };
}

async function fromPlanTab(phone: SlowPhone) {
  const { page, timeTap } = phone;
  await startWithoutNetwork(phone, '/plan', /AI план/);
  const open = await timeTap(button(page, /^AI план$/), ITEMS);
  await pause(SETTLING_MS);

  // Row, meal and day are drawn from one state, so the row's word stands for all three.
  const remove = await timeTap(button(page, /^Убрать:/), /убрано/);
  await button(page, /^Вернуть:/).tap();
  await pause(SETTLING_MS);
  const sheet = await timeTap(button(page, /^Заменить:/), /Пересчёт/);
  await page.getByRole('dialog').getByRole('radio').first().tap();
  await pause(SETTLING_MS);
  const replace = await timeTap(button(page, /^Заменить$/), /замена/);
  return { open, remove, sheet, replace };
}

async function searching({ app, page, timeStart }: SlowPhone) {
  await app.signInAs('solo');
  await timeStart('/', /СЕЙЧАС/);
  await button(page, /СЕЙЧАС/).tap();
  await button(page, /Добавить продукт/).tap();
  await page.getByPlaceholder('Найти продукт').tap();
  await pause(SETTLING_MS);

  const longestTask = await watchLongTasks(page);
  await page.keyboard.type('мясо', { delay: 150 });
  await page.getByRole('radio', { name: /ккал/ }).first().waitFor();
  await page.getByLabel('Граммы').tap();
  await page.keyboard.type('250', { delay: 150 });
  await drag(page, { fromY: 800, toY: 420 });
  await drag(page, { fromY: 800, toY: 420 });
  await pause(SETTLING_MS);
  return { longestTask: await longestTask() };
}

async function blankApp({ page, timeStart, timeTap }: SlowPhone) {
  await timeStart();
  await pause(SETTLING_MS);
  return { tap: await timeTap(page.getByRole('button')) };
}

export const measure: Measurement = async (bench) => {
  const today = await bench.repeat('ours', fromToday);
  const { ours: tab, blank } = await bench.compare(fromPlanTab, blankApp);
  const search = await bench.repeat('ours', searching);
  const row = (name: string, value: number, target: number, beside?: number) =>
    ({ name, unit: 'ms', value, beside, target: { value: target } }) as const;
  return [
    row('Meal editor with its items, from Today', today.open, 500),
    row('Meal editor with its items, from the plan tab', tab.open, 500),
    row('A removed food shown in item, meal and day', tab.remove, 100, blank.tap),
    row('The replacement sheet drawn', tab.sheet, 100, blank.tap),
    row('A replaced food shown in item, meal and day', tab.replace, 100, blank.tap),
    row('Longest task over 50 ms while searching for food', search.longestTask, 200),
  ];
};
