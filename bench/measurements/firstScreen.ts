import { pause } from '@/lib/clock';
import { blankApp } from '../blankApp';
import type { Measurement } from '../createBench';
import type { SlowPhone } from '../slowPhone';

/** For the start-up work that follows the first drawing; part of it begins only when the network is long idle. */
const SETTLING_MS = 2000;

async function memberWithoutNetwork({ app, page, timeStart, timeTap }: SlowPhone) {
  await app.signInAs('solo');
  await timeStart('/', /Снабжение/);
  await page.waitForLoadState('networkidle');
  await app.goOffline();

  const start = await timeStart('/', /Снабжение/);
  await pause(SETTLING_MS);
  const tap = await timeTap(page.getByRole('button', { name: 'Меню' }), /Доставки/);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'hidden' });
  return { start, tap, tabTap: await timeTap(page.getByRole('tab', { name: 'Прогресс' })) };
}

export const measure: Measurement = async (bench) => {
  const { ours, blank } = await bench.compare(memberWithoutNetwork, blankApp);
  return [
    {
      name: 'First drawing of the tabs',
      unit: 'ms',
      value: ours.start,
      beside: blank.start,
      target: { ratio: 1.3 },
    },
    { name: 'Opening the menu', unit: 'ms', value: ours.tap, beside: blank.tap, target: { value: 100 } },
    { name: 'Switching to a tab', unit: 'ms', value: ours.tabTap, beside: blank.tap, target: { value: 100 } },
  ];
};
