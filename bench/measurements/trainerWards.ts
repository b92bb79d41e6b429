/*
 * Times how long a long roster takes to appear once its answer is released, then scrolls it. The
 * real answer is fetched first and stretched to the wanted length; the app's own request is held
 * until the screen is at rest, which keeps the start of the app out of the figure.
 */
import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow } from '../rows';

const WARDS = 30;
const ROSTER = 'GET /coaching/workspace/roster';

export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('trainer'),
    async round({ page, app, service, rest, slowly, longestTask }) {
      const { body } = await service.call(
        'trainer',
        `${ROSTER}?day=${service.world.clock.today()}&q=&after=`,
      );
      // Repeats the real wards in turn: with 4 of them, place 5 copies number 1. Each copy gets an
      // id of its own.
      const items = Array.from({ length: WARDS }, (_, place) => ({
        ...body.items[place % body.items.length],
        user_id: `usr_${place}`,
      }));
      const roster = service.hold(ROSTER);
      await app.open('/more/coaching');
      await roster.arrived;
      await rest();

      // The promise is wrapped in an object, because a bare one would be awaited here, before the
      // answer is released.
      const timing = await page.evaluateHandle(() => {
        const answeredAt = performance.now();
        return { opened: whenDrawn((shown) => shown.includes('Пропустил')).then((at) => at - answeredAt) };
      });
      const opened = await slowly(() => {
        roster.release(Response.json({ items, next_cursor: null }));
        return timing.evaluate((started) => started.opened);
      });
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 8; swipe++) await drag(page, { fromY: 700, toY: 150 });
      });
      return [
        screenRow(`A roster of ${WARDS} wards, after its answer`, opened),
        longestTaskRow('scrolling it', scrolling),
      ];
    },
  });
