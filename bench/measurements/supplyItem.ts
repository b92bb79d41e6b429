/*
 * Times two taps in a row on one supply item, first a level and then a flavour.
 */
import type { Measurement } from '../createBench';
import { tapRow } from '../rows';

const ITEM = '/supply/protein_module/item/whey_flavored_protein';

export const measure: Measurement = (bench) =>
  bench.rounds({
    prepare: ({ app }) => app.signInAs('solo'),
    async round({ page, visit, timeTap }) {
      await visit(ITEM, /Подключиться к модулю •/);
      // No text is given, so the time ends when any text on the screen changes.
      const level = await timeTap(page.getByRole('radio', { name: 'Выбрать уровень M,' }));
      const flavor = await timeTap(page.getByRole('radio', { name: 'Ваниль', exact: true }));
      return [tapRow('A level chosen on a supply item', level), tapRow('A flavour chosen there', flavor)];
    },
  });
