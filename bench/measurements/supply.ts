/*
 * Times the way from Today to the supply tab. The tab is visited once in preparation, so that the
 * rounds don't measure its very first opening.
 */
import type { Measurement } from '../createBench';
import { screenRow } from '../rows';

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, visit, rest }) {
      await app.signInAs('solo');
      await visit('/supply', /Белковый модуль/);
      await rest();
    },
    async round({ page, visit, timeTap }) {
      await visit('/', /ккал/i);
      const open = await timeTap(page.getByRole('tab', { name: 'Снабжение' }), /Белковый модуль/);
      return [screenRow('The stored catalogue, from Today', open)];
    },
  });
