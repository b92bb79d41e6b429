import type { Measurement } from '../createBench';
import { medianRows, type Row } from '../rows';
import type { SlowPhone } from '../slowPhone';

/** The meal of the moment, which is the last thing of a stored day to be known. */
const MEAL = /СЕЙЧАС/;
const TURNS = 3;

/** Right after a first start, which wakes the browser's process from its time behind the other app. */
async function timeSecondStart({ timeStart }: SlowPhone, text?: RegExp): Promise<number> {
  await timeStart('/', text);
  return timeStart('/', text);
}

/** The two apps take turns, so that a busy spell hits them alike. */
export const measure: Measurement = (bench) =>
  bench.withPhone('blank', (blank) =>
    bench.rounds({
      async prepare({ app, visit }) {
        await app.signInAs('solo');
        await visit('/', MEAL);
        await app.goOffline();
      },
      async round(phone) {
        await blank.visit('/', /Нажатий/);
        const tap = await blank.timeTap(blank.button(/Нажатий/));
        const turns: Row[][] = [];
        while (turns.length < TURNS) {
          const beside = await timeSecondStart(blank);
          const day = await timeSecondStart(phone, MEAL);
          const tabs = await phone.timeStart('/', /Снабжение/);
          turns.push([
            { name: "Today's stored day readable", unit: 'ms', value: day, beside, target: { ratio: 1.8 } },
            { name: 'First drawing of the tabs', unit: 'ms', value: tabs, beside },
          ]);
        }
        await phone.app.close();
        return [
          ...medianRows(turns),
          { name: 'A tap in the blank app, which every tap below includes', unit: 'ms', value: tap },
        ];
      },
    }),
  );
