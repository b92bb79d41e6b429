/*
 * Times everyday acts on Today: adding water, scrolling, opening the menu and changing tabs. The
 * app goes offline once the day has been shown, so the rounds live on what the device holds.
 */
import type { Measurement } from '../createBench';
import { longestTaskRow, tapRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, visit }) {
      await app.signInAs('solo');
      await visit('/', /СЕЙЧАС/);
      await app.goOffline();
    },
    async round({ page, button, visit, timeTap, longestTask, scroll }) {
      await visit('/', /СЕЙЧАС/);
      // With the `m` flag only a line that is exactly 250 counts, not the button's own label.
      const water = await timeTap(button('+250 мл воды'), /^250$/m);
      const scrolling = await longestTask(() => scroll(button('+250 мл воды')));
      const menu = await timeTap(button('Меню'), /Доставки/);
      await page.keyboard.press('Escape');
      // The last two taps are timed while this list is built, so their order matters.
      return [
        tapRow('A glass of water shown', water),
        longestTaskRow('scrolling Today', scrolling),
        tapRow('Opening the menu', menu),
        tapRow('Switching to a tab', await timeTap(page.getByRole('tab', { name: 'Прогресс' }))),
        tapRow('Switching back to Today', await timeTap(page.getByRole('tab', { name: 'Сегодня' }))),
      ];
    },
  });
