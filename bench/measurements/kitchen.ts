import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow } from '../rows';

const OWN_FOODS = 300;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service }) {
      await app.signInAs('solo');
      for (let number = 1; number <= OWN_FOODS; number++) {
        await service.call('solo', 'POST /nutrition/food-library/mine', {
          title: `Батончик ${number}`,
          per100: { kcal: 380, protein: 20, fat: 12, carbs: 45 },
          default_amount: 50,
          default_unit: 'g',
          source: 'manual',
          visibility: 'private',
          request_id: `food_${number}`,
        });
      }
    },
    async round({ page, button, visit, timeTap, longestTask }) {
      await visit('/plan', /AI план/);
      const open = await timeTap(button('Моя кухня'), /Батончик 300/);
      const typing = await longestTask(() =>
        page.getByRole('textbox', { name: 'Поиск' }).pressSequentially('чик 1', { delay: 150 }),
      );
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 200 });
      });
      return [
        screenRow(`A library of ${OWN_FOODS} own foods, from the plan tab`, open),
        longestTaskRow('searching the own foods', typing),
        longestTaskRow('scrolling the own foods', scrolling),
      ];
    },
  });
