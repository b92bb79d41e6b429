/*
 * Times the stored workout opened from the plan tab, then the sets of an exercise, then a digit
 * typed into them. Each step needs the screen left by the one before.
 */
import type { Measurement } from '../createBench';
import { screenRow, tapRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('solo'),
    async round({ page, button, rest, visit, timeTap, timeKey }) {
      await visit('/', /ккал/i);
      await button(/^Тренировка.*Открыть$/).tap();
      await rest();
      const open = await timeTap(button(/^Активность.*Открыть$/), /План тренировки/);
      const drawer = await timeTap(button(/сек отдых/).first(), /Подходы/);
      // Starts the countdown first, so that its redrawing competes with the typing.
      await button(/^Начать отдых/)
        .first()
        .tap();
      const digit = await timeKey(page.getByRole('textbox', { name: 'Подход 1, повторения' }), '8');
      return [
        screenRow('The stored workout, from the plan tab', open),
        tapRow('The sets of an exercise', drawer),
        tapRow('A digit typed while the rest timer runs', digit),
      ];
    },
  });
