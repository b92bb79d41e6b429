import { eatMeals } from '@testing/planOffers';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';

/** The last row of a day of five meals. */
const DINNER = /^Ужин\s+\d+ ккал$/m;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service, visit }) {
      const { profile } = service.member('solo');
      if (profile) profile.nutrition_preferences.meals_per_day = 5;
      await app.signInAs('solo');
      await eatMeals(service, ['breakfast']);
      await visit('/plan', /Обед 2/);
    },
    async round({ app, page, button, visit, timeTap, longestTask, scroll }) {
      await app.goOnline();
      await visit('/', /СЕЙЧАС/);
      await app.goOffline();
      const tab = await timeTap(page.getByRole('tab', { name: 'План' }), DINNER);
      const day = await timeTap(button(/^Д17,/));
      const training = await timeTap(page.getByRole('radio').last(), /шагов/);
      await page.getByRole('radio', { name: 'Еда' }).tap();
      // Open, it makes the screen tall enough for a real scroll.
      await button(/Стратегия недели/).tap();
      await page.getByRole('heading', { name: 'План' }).scrollIntoViewIfNeeded();
      return [
        screenRow('The plan tab with a stored week, first visit', tab),
        tapRow('Opening another day', day),
        tapRow('Switching a day to its training', training),
        longestTaskRow('scrolling the plan', await longestTask(() => scroll(button(/^Д17,/)))),
      ];
    },
  });
