import { pause } from '@/lib/clock';
import { eatMeals } from '@testing/planOffers';
import type { Measurement } from '../createBench';
import { longestTaskWhileScrolling } from '../scrolling';
import type { SlowPhone } from '../slowPhone';

/** For the work that follows a screen's first drawing. */
const SETTLING_MS = 2500;
/** The last row of a day of five meals. */
const DINNER = /^Ужин\s+\d+ ккал$/m;

async function memberWithStoredWeek({ app, page, service, timeStart, timeTap }: SlowPhone) {
  const { profile } = service.member('solo');
  if (profile) profile.nutrition_preferences.meals_per_day = 5;
  await app.signInAs('solo');
  await eatMeals(service, ['breakfast']);
  await timeStart('/plan', /Обед 2/);
  await pause(SETTLING_MS);

  await timeStart('/', /СЕЙЧАС/);
  await pause(SETTLING_MS);
  await app.goOffline();
  const tab = await timeTap(page.getByRole('tab', { name: 'План' }), DINNER);
  await pause(SETTLING_MS);

  const day = await timeTap(page.getByRole('button', { name: /^Д17,/ }));
  await pause(SETTLING_MS);
  const training = await timeTap(page.getByRole('radio').last(), /шагов/);
  await page.getByRole('radio', { name: 'Еда' }).tap();
  await pause(SETTLING_MS);
  // Open, it makes the screen tall enough for a real scroll.
  await page.getByRole('button', { name: 'Стратегия недели' }).tap();
  await pause(SETTLING_MS);
  await page.getByRole('heading', { name: 'План' }).scrollIntoViewIfNeeded();
  return { tab, day, training, scroll: await longestTaskWhileScrolling(page, 'План') };
}

export const measure: Measurement = async (bench) => {
  const { tab, day, training, scroll } = await bench.repeat('ours', memberWithStoredWeek);
  return [
    { name: 'The plan tab with a stored week, first visit', unit: 'ms', value: tab, target: { value: 500 } },
    { name: 'Opening another day', unit: 'ms', value: day, target: { value: 100 } },
    { name: 'Switching a day to its training', unit: 'ms', value: training, target: { value: 100 } },
    {
      name: 'Longest task over 50 ms while scrolling the plan',
      unit: 'ms',
      value: scroll,
      target: { value: 200 },
    },
  ];
};
