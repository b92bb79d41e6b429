import { pause } from '@/lib/clock';
import { blankApp } from '../blankApp';
import type { Measurement } from '../createBench';
import { longestTaskWhileScrolling } from '../scrolling';
import type { SlowPhone } from '../slowPhone';

/** The meal of the moment, which is the last thing of a stored day to be known. */
const MEAL = /СЕЙЧАС/;
/** For the start-up work that follows the first drawing. */
const SETTLING_MS = 2000;

async function memberWithStoredDay({ app, page, timeStart, timeTap }: SlowPhone) {
  await app.signInAs('solo');
  await timeStart('/', MEAL);
  await pause(SETTLING_MS);
  await app.goOffline();

  // The second start, like the blank app's.
  const start = await timeStart('/', MEAL);
  const tabs = await timeStart('/', /Снабжение/);
  await page.getByRole('alert').waitFor();
  await pause(SETTLING_MS);
  const water = await timeTap(page.getByRole('button', { name: '+250 мл воды' }), /^250$/m);
  return { tabs, start, water, scroll: await longestTaskWhileScrolling(page, 'Сегодня') };
}

export const measure: Measurement = async (bench) => {
  const { ours, blank } = await bench.compare(memberWithStoredDay, blankApp);
  return [
    {
      name: "Today's stored day readable",
      unit: 'ms',
      value: ours.start,
      beside: blank.start,
      target: { ratio: 1.5 },
    },
    { name: 'The same beside our own tabs', unit: 'ms', value: ours.start, beside: ours.tabs },
    {
      name: 'A glass of water shown',
      unit: 'ms',
      value: ours.water,
      beside: blank.tap,
      target: { value: 100 },
    },
    {
      name: 'Longest task over 50 ms while scrolling Today',
      unit: 'ms',
      value: ours.scroll,
      target: { value: 200 },
    },
  ];
};
