import type { Measurement } from '../createBench';
import { longestTaskRow, screenRow, tapRow } from '../rows';

const REPORTS = 180;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service, visit, rest }) {
      await service.control('POST /__control/progress/weeks', {
        email: 'solo',
        bodies: Array.from({ length: REPORTS + 1 }, (_, week) => ({ weight_kg: 90 - week / 20 })),
        day_index: 6,
      });
      await app.signInAs('solo');
      await visit('/progress', /Изменения тела/);
      await rest();
    },
    async round({ page, button, visit, timeTap, longestTask, rest }) {
      await visit('/', /ккал/i);
      const open = await timeTap(page.getByRole('tab', { name: 'Прогресс' }), /Изменения тела/);
      await rest();
      const charts = await longestTask(() => button(/^Вес/).tap());
      await button('Закрыть панель').tap();
      await rest();
      const report = await timeTap(button(/^Фото и замеры/), /Недельный отчёт/);
      return [
        screenRow('The stored progress, from Today', open),
        longestTaskRow(`opening charts of ${REPORTS} reports`, charts),
        tapRow('The weekly report, until its panel moves', report),
      ];
    },
  });
