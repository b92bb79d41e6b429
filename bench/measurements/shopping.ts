import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';

const LIST = /Осталось купить[^]*\d (г|кг|шт)\n/i;

const bought = (count: number) => new RegExp(`КУПЛЕНО\\s+${count} /`, 'i');

/** The family's list is the longest there is. */
export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, page, button, visit, rest }) {
      await app.signInAs('family');
      await visit('/plan', /AI план/);
      await button('Закупка').tap();
      await page.getByRole('radio', { name: 'Группа', checked: true }).waitFor();
      await page.getByRole('checkbox').first().waitFor();
      await rest();
      await app.goOffline();
    },
    async round({ page, button, visit, timeTap, longestTask }) {
      await visit('/plan', /AI план/);
      const open = await timeTap(button('Закупка'), LIST);
      // The count and the row are drawn from one state, so the count stands for both.
      const firstTick = await timeTap(page.getByRole('checkbox').first(), bought(1));
      await page.getByRole('radio', { name: 'Все' }).tap();
      const tick = await timeTap(page.getByRole('checkbox', { checked: false }).first(), bought(2));
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 200 });
      });
      return [
        screenRow("The family's stored shopping list, from the plan tab", open),
        tapRow('A tick among what is left to buy', firstTick),
        tapRow('A tick in the whole list', tick),
        longestTaskRow('scrolling the list', scrolling),
      ];
    },
  });
