import type { Measurement } from '../createBench';
import { screenRow, tapRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('solo'),
    async round({ page, button, visit, timeTap, timeKey }) {
      await visit('/', /ккал/i);
      await button('Меню').tap();
      const open = await timeTap(button(/^Профиль/), /НАСТРОЙКИ ПЛАНА/);
      const panel = await timeTap(button(/^Личные данные и условия\./), /Данные профиля и доступ/);
      await button(/^Личные данные Данные/).tap();
      const inAddress = await timeKey(page.getByRole('textbox', { name: 'Адрес' }), '5');
      await button('Вернуться к профилю').tap();
      await button(/^Параметры тела\./).tap();
      const inHeight = await timeKey(page.getByRole('textbox', { name: 'Рост в сантиметрах' }), '1');
      return [
        screenRow('The stored profile, from the menu', open),
        tapRow('A panel of the profile', panel),
        tapRow('The first key typed into the address', inAddress),
        tapRow('A key typed into the height', inHeight),
      ];
    },
  });
