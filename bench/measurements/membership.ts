import { drag } from '../../e2e/support/drag';
import type { Measurement } from '../createBench';
import { longestTaskRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service }) {
      await app.signInAs('solo');
      await service.control('POST /__control/membership', {
        email: 'solo',
        state: 'guest',
        listed_as_member: true,
      });
    },
    async round({ page, visit, longestTask, rest }) {
      await visit('/membership', /Сведения для заявления/);
      const link = page.getByRole('link', { name: 'Устав' });
      await link.scrollIntoViewIfNeeded();
      await rest();
      const opening = await longestTask(async () => {
        await link.tap();
        await page.getByText('Глава 1. Общие положения').waitFor();
        await rest();
      });
      const scrolling = await longestTask(async () => {
        for (let swipe = 0; swipe < 4; swipe++) await drag(page, { fromY: 700, toY: 300 });
      });
      return [
        longestTaskRow('opening the charter', opening),
        longestTaskRow('scrolling the charter', scrolling),
      ];
    },
  });
