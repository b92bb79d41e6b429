import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow } from '../rows';

/** The list under the map, at its longest. */
export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('solo'),
    async round({ page, visit, longestTask, rest }) {
      await visit('/supply/ozon-pickup-points', /0\.4 км/);
      await rest();
      const typing = await longestTask(() =>
        page.getByRole('textbox', { name: 'Город' }).pressSequentially('Москва', { delay: 150 }),
      );
      await page.getByText('Найдено на странице: 100').waitFor();
      await rest();
      // A finger on the map would move the map.
      await page.getByText(/^На карте показаны/).evaluate((text) => text.scrollIntoView());
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 200 });
      });
      return [
        longestTaskRow("typing a town's name over the Ozon points", typing),
        longestTaskRow('scrolling 100 Ozon points', scrolling),
      ];
    },
  });
