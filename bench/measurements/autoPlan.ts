import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';
import type { SlowPhone } from '../slowPhone';

const ITEMS = /Состав приёма/;

async function fromToday({ app, page, button, visit, timeTap, longestTask }: SlowPhone) {
  await visit('/', /СЕЙЧАС/);
  const open = await timeTap(button(/СЕЙЧАС/), ITEMS);

  await app.goOnline();
  await button(/Добавить продукт/).tap();
  await page.getByPlaceholder('Найти продукт').tap();
  const searching = await longestTask(async () => {
    await page.keyboard.type('мясо', { delay: 150 });
    await page.getByRole('radio', { name: /ккал/ }).first().waitFor();
    await page.getByLabel('Граммы').tap();
    await page.keyboard.type('250', { delay: 150 });
    for (let swipe = 0; swipe < 2; swipe++) await drag(page, { fromY: 800, toY: 420 });
  });
  await app.goOffline();
  return [
    screenRow('Meal editor with its items, from Today', open),
    longestTaskRow('searching for food', searching),
  ];
}

async function fromPlanTab({ page, button, visit, timeTap }: SlowPhone) {
  await visit('/plan', /AI план/);
  const open = await timeTap(button('AI план'), ITEMS);
  // Row, meal and day are drawn from one state, so the row's word stands for all three.
  const remove = await timeTap(button(/^Убрать:/), /убрано/);
  await button(/^Вернуть:/).tap();
  const sheet = await timeTap(button(/^Заменить:/), /Пересчёт/);
  await page.getByRole('dialog').getByRole('radio').first().tap();
  return [
    screenRow('Meal editor with its items, from the plan tab', open),
    tapRow('A removed food shown in item, meal and day', remove),
    tapRow('The replacement sheet drawn', sheet),
    tapRow('A replaced food shown in item, meal and day', await timeTap(button('Заменить'), /замена/)),
  ];
}

export const measure: Measurement = (bench) =>
  bench.rounds({
    count: 3,
    async prepare({ app, visit }) {
      await app.signInAs('solo');
      await visit('/plan', /AI план/);
      await app.goOffline();
    },
    round: async (phone) => [...(await fromToday(phone)), ...(await fromPlanTab(phone))],
  });
