import type { Measurement } from '../createBench';

/** The meal of the moment, which is the last thing of a stored day to be known. */
const MEAL = /СЕЙЧАС/;

/** Each app has just run before it is timed, and they take turns, so that a busy spell hits them alike. */
export const measure: Measurement = (bench) =>
  bench.withPhone('blank', (blank) =>
    bench.rounds({
      async prepare({ app, visit }) {
        await app.signInAs('solo');
        await visit('/', MEAL);
        await app.goOffline();
      },
      async round({ app, timeStart }) {
        await blank.visit('/', /Нажатий/);
        const tap = await blank.timeTap(blank.button(/Нажатий/));
        const beside = await blank.timeStart();
        await timeStart('/', MEAL);
        const day = await timeStart('/', MEAL);
        const tabs = await timeStart('/', /Снабжение/);
        await app.close();
        return [
          { name: "Today's stored day readable", unit: 'ms', value: day, beside, target: { ratio: 1.8 } },
          { name: 'First drawing of the tabs', unit: 'ms', value: tabs, beside },
          { name: 'A tap in the blank app, which every tap below includes', unit: 'ms', value: tap },
        ];
      },
    }),
  );
