import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow } from '../rows';

/** The list under the map, at its longest. The map itself is left out: on a phone it runs in a process of its own. */
export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('solo'),
    async round({ page, service, visit, longestTask, rest }) {
      service.fault('GET /supply/map-assets', { status: 503, times: 99 });
      await visit('/supply/ozon-pickup-points', /0\.4 км/);
      await rest();
      const typing = await longestTask(() =>
        page.getByRole('textbox', { name: 'Город' }).pressSequentially('Москва', { delay: 150 }),
      );
      await page.getByText('Найдено на странице: 100').waitFor();
      await rest();
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 200 });
      });
      return [
        longestTaskRow("typing a town's name over the Ozon points", typing),
        longestTaskRow('scrolling 100 Ozon points', scrolling),
      ];
    },
  });
