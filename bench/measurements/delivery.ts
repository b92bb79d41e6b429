import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow } from '../rows';

const PARCELS = 100;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service }) {
      await app.signInAs('trainer');
      service.tamper<Record<string, unknown>[]>(
        'GET /connections/shipments',
        (parcels) =>
          Array.from({ length: PARCELS }, (_, place) => ({
            ...parcels[place % parcels.length],
            shipment_id: `shp_${place}`,
          })),
        { times: Infinity },
      );
    },
    async round({ page, visit, longestTask }) {
      await visit('/more/delivery', /Boxberry/);
      const searching = await longestTask(async () => {
        await page.getByLabel('Поиск').pressSequentially('гейнер', { delay: 80 });
        await page.getByLabel('Поиск').fill('');
      });
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 6; swipe++) await drag(page, { fromY: 700, toY: 150 });
      });
      return [
        longestTaskRow(`searching ${PARCELS} parcels`, searching),
        longestTaskRow('scrolling them', scrolling),
      ];
    },
  });
