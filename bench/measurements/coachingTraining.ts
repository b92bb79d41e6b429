import type { Measurement } from '../createBench';
import { tapRow } from '../rows';

const SETS = 40;

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app, service }) {
      await service.control('POST /__control/coaching/workout', {
        ward: 'ward',
        title: 'Круговая',
        sets: SETS,
      });
      await app.signInAs('ward');
    },
    async round({ page, visit, timeTap }) {
      await visit('/', /Тренировки тренера/);
      const workout = page.getByRole('group', { name: 'Круговая', exact: true });
      const mark = (set: number) =>
        workout.getByRole('checkbox', { name: `Подход ${set} выполнен`, exact: true });
      await mark(1).tap();
      await workout.getByRole('button', { name: /^Отдых/ }).waitFor();
      const marked = await timeTap(mark(2), new RegExp(`2/${SETS} подходов`));
      return [tapRow(`A set marked in a report of ${SETS} while the rest clock runs`, marked)];
    },
  });
