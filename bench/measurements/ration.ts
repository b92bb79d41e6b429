import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, tapRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    count: 3,
    async prepare({ app, page, button, visit }) {
      await app.signInAs('solo');
      await visit('/plan/ration-builder', /Пока пусто/);
      await button('Добавить продукт').tap();
      await page.getByPlaceholder('Найти продукт').fill('рис');
      await button(/^Рис/).first().tap();
      await page.getByRole('radio', { name: /^Рис/ }).first().tap();
      await page.keyboard.type('100\n');
      await page.getByRole('dialog').waitFor({ state: 'hidden' });
      await button('Подтвердить').tap();
      await button('Съедено').waitFor();
    },
    async round({ page, button, visit, timeTap, longestTask }) {
      await visit('/plan/ration-builder', /1 поз\./);
      await page.waitForLoadState('networkidle');
      // The figures of row, meal and day are drawn from one state, so the row's amount stands for all three.
      const more = await timeTap(button(/^Больше:/), /\b110 г/);
      await button(/^Меньше:/).tap();

      await button('Добавить продукт').tap();
      const searching = await longestTask(async () => {
        await page.keyboard.type('мясо', { delay: 150 });
        await page.getByLabel('Найденные продукты').waitFor();
        for (let swipe = 0; swipe < 2; swipe++) await drag(page, { fromY: 800, toY: 420 });
      });
      return [
        tapRow('A changed amount shown in item, meal and day', more),
        longestTaskRow('searching in the ration builder', searching),
      ];
    },
  });
