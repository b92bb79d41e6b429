import type { Measurement } from '../createBench';
import type { SlowPhone } from '../slowPhone';

async function startAndTap({ page, timeStart, timeTap }: SlowPhone) {
  return { start: await timeStart(), tap: await timeTap(page.getByRole('button').first()) };
}

export const measure: Measurement = async (bench) => {
  const { ours, blank } = await bench.compare(startAndTap, startAndTap);
  return [
    { name: 'First drawing', unit: 'ms', value: ours.start, beside: blank.start, target: { ratio: 1.3 } },
    { name: 'A tap’s effect', unit: 'ms', value: ours.tap, beside: blank.tap, target: { value: 100 } },
  ];
};
