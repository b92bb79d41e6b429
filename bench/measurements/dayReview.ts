import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service }) {
      await app.signInAs('solo');
      await service.control('POST /__control/confirm-meal', { email: 'solo', meal_slot: 'dinner' });
    },
    async round({ page, button, visit, timeTap, longestTask, rest }) {
      const close = async () => {
        await button('Закрыть панель').tap();
        await rest();
      };
      await visit('/day-review', /Сохранённых дней: \d/);
      const history = button(/^Что повторяется/);
      const open = await timeTap(history, /Архив 14 дней/);
      await close();
      const opening = await longestTask(() => history.tap());
      const day = button(/^\d\d\.\d\d/);
      const dossier = await longestTask(() => day.tap());
      await close();

      await button(/^Вечерние ответы/).tap();
      const mark = await timeTap(page.getByRole('radio', { name: 'Сон: 4 из 5' }), /1\/6/);
      return [
        screenRow('The archive of 14 days, from its tap', open),
        longestTaskRow('opening the archive', opening),
        longestTaskRow('opening the dossier of a day', dossier),
        tapRow("A mark on an evening's scale", mark),
      ];
    },
  });
