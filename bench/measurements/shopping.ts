import type { Page } from '@playwright/test';
import { pause } from '@/lib/clock';
import type { Measurement } from '../createBench';
import { watchLongTasks } from '../longTasks';
import { drag } from '../../e2e/support/drag';
import type { SlowPhone } from '../slowPhone';

const SETTLING_MS = 3000;
const ROWS = /\d (г|кг|шт)\n/;

const opener = (page: Page) => page.getByRole('button', { name: 'Закупка', exact: true });
const bought = (count: number) => new RegExp(`КУПЛЕНО\\s+${count} /`);

/** The family's list is the longest there is. */
async function inTheShop({ app, page, timeStart, timeTap }: SlowPhone) {
  await app.signInAs('family');
  await timeStart('/plan', /AI план/);
  await pause(SETTLING_MS);
  await opener(page).tap();
  await page.getByRole('radio', { name: 'Группа', checked: true }).waitFor();
  await page.getByRole('checkbox').first().waitFor();
  await pause(SETTLING_MS);
  await app.goOffline();
  await timeStart('/plan', /AI план/);
  await pause(SETTLING_MS);

  const open = await timeTap(opener(page), new RegExp(`Осталось купить[^]*${ROWS.source}`, 'i'));
  await pause(SETTLING_MS);
  // The count and the row are drawn from one state, so the count stands for both.
  const tickAway = await timeTap(page.getByRole('checkbox').first(), bought(1));
  await page.getByRole('radio', { name: 'Все' }).tap();
  await pause(SETTLING_MS);
  const tick = await timeTap(page.getByRole('checkbox', { checked: false }).first(), bought(2));
  await pause(SETTLING_MS);

  const longestTask = await watchLongTasks(page);
  for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 200 });
  return { open, tickAway, tick, longestTask: await longestTask() };
}

async function blankApp({ page, timeStart, timeTap }: SlowPhone) {
  await timeStart();
  await pause(SETTLING_MS);
  return { tap: await timeTap(page.getByRole('button')) };
}

export const measure: Measurement = async (bench) => {
  const { ours, blank } = await bench.compare(inTheShop, blankApp);
  const row = (name: string, value: number, target: number, beside?: number) =>
    ({ name, unit: 'ms', value, beside, target: { value: target } }) as const;
  return [
    row("The family's stored shopping list, from the plan tab", ours.open, 500),
    row('A tick that takes its row off the list', ours.tickAway, 100, blank.tap),
    row('A tick that strikes its row through', ours.tick, 100, blank.tap),
    row('Longest task over 50 ms while scrolling the list', ours.longestTask, 200),
  ];
};
