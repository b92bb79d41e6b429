/*
 * Fills a trainer's strength journal up to a fixed length once, then in each round opens the
 * strength week and a day's form, types a digit while a rest timer runs, and scrolls the whole
 * journal. The later steps rely on the screen that the earlier ones leave open.
 */
import { addDays, type LocalDay } from '@/lib/localDay';
import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';

const ENTRIES = 200;
const PAGE_SIZE = 50;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service, visit, rest }) {
      await app.signInAs('trainer');
      const { items } = (await service.call('trainer', 'GET /strength/checkins?user_id=usr_trainer&limit=50'))
        .body;
      // The last item serves as the pattern. Its `saved_at` is left out of what is posted.
      const { saved_at: _, ...oldest } = items.at(-1) as { day_ymd: LocalDay; saved_at: string };
      // Counts what is there already: with 3 check-ins it posts 197, each one day further back, so
      // no two fall on the same day.
      for (let back = 1; back <= ENTRIES - items.length; back++) {
        await service.call('trainer', 'POST /strength/checkin', {
          ...oldest,
          day_ymd: addDays(oldest.day_ymd, -back),
        });
      }
      await visit('/plan/strength', /Следующий шаг/);
      await rest();
    },
    async round({ page, button, visit, timeTap, timeKey, longestTask }) {
      await visit('/', /ккал/i);
      const open = await timeTap(button(/^Силовой блок/), /Следующий шаг/);
      await page
        .getByRole('radio', { name: /тренировался$/ })
        .first()
        .tap();
      const panel = await timeTap(button(/тренировку\s→$/), /Факт по подходам/);
      await button('Таймер подхода 1').tap();
      const reps = page.getByRole('textbox', { name: 'Повторы' }).first();
      // Emptied before the timing, so that only the digit's own input is measured.
      await reps.fill('');
      const digit = await timeKey(reps, '8');
      await button('Закрыть панель').tap();

      await page.getByRole('tab', { name: 'Вся история' }).tap();
      const older = button('Более ранние тренировки');
      // Clicks at 50, 100 and 150 loaded, three in all. The wait for the response starts along
      // with the click, or a quick answer could be missed.
      for (let loaded = PAGE_SIZE; loaded < ENTRIES; loaded += PAGE_SIZE) {
        await Promise.all([page.waitForResponse(/checkins.*before/), older.dispatchEvent('click')]);
      }
      // An answer that has arrived is not yet drawn, and drawing it must not count as scrolling.
      await button('Загрузка…').waitFor({ state: 'hidden' });
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 8; swipe++) await drag(page, { fromY: 700, toY: 200 });
      });
      return [
        screenRow('The stored strength week, from Today', open),
        screenRow("A strength day's form", panel),
        tapRow('A digit typed while the strength rest runs', digit),
        longestTaskRow(`scrolling a strength journal of ${ENTRIES}`, scrolling),
      ];
    },
  });
