import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow } from '../rows';

/** Offline, so that nothing here can owe its figures to a request. */
export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service, visit }) {
      await app.signInAs('solo');
      for (const meal_slot of ['breakfast', 'lunch']) {
        await service.control('POST /__control/confirm-meal', { email: 'solo@velmolab.example', meal_slot });
      }
      await visit('/', /съедено 2/);
      await app.goOffline();
    },
    async round({ page, button, visit, timeTap, longestTask, scroll }) {
      await visit('/', /съедено 2/);
      const day = await timeTap(button(/Открыть разбор: Калории/), /2 приёма · /);
      const scrolling = await longestTask(() => scroll(page.getByText('Цели и факт')));

      await visit('/', /съедено 2/);
      await button(/СЕЙЧАС/).tap();
      const meal = await timeTap(page.getByRole('listitem').getByRole('button').first(), /Клетчатка/);
      return [
        screenRow("The day's breakdown, from Today", day),
        longestTaskRow("scrolling the day's breakdown", scrolling),
        screenRow("A meal's summary, from the editor", meal),
      ];
    },
  });
