import { resetPhone } from '@/platform/memoryPhone';
import { contractViolations } from '../contractViolations';
import { takeOverTime } from '../sync/time';
import { createStage } from './stage';
import type { History } from './steps';

/** Fails when anything of one person has reached another's account. Tells whose entries arrived where they belong. */
export async function runHistory({ seed, steps }: History): Promise<string[]> {
  resetPhone();
  takeOverTime();
  const stage = await createStage(seed);
  await stage.start();
  await stage.live(1000);
  for (const { pauseMs, ...action } of steps) {
    stage.perform(action);
    await stage.live(pauseMs);
  }
  await stage.settle();
  stage.phone.heal();
  // Whatever the phone still has for somebody goes out now.
  stage.perform({ do: 'comeBack' });
  await stage.settle();
  expect(contractViolations.found.splice(0)).toEqual([]);
  return stage.ledger.check();
}
