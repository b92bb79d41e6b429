/*
 * Times a digit typed into a large workout in the trainer's editor. The workout is stored
 * beforehand as a draft, which spares each round from entering it.
 */
import type { Measurement } from '../createBench';
import { tapRow } from '../rows';

const EXERCISES = 10;
const SETS = 5;

/**
 * `at` counts from 0, so `exercise_0` carries the number 1 in its name.
 */
const row = (_: unknown, at: number) => ({
  exercise: { source: 'catalog', exercise_id: `exercise_${at}`, version: 1, name: `Упражнение ${at + 1}` },
  note: '',
  sets: Array.from({ length: SETS }, () => ({
    mode: 'reps',
    amount: '10',
    weight: '80',
    rir: '2',
    rest: '1:30',
  })),
});

const draft = {
  schema: 1,
  value: { title: 'Большая', date: '2026-03-11', rows: Array.from({ length: EXERCISES }, row) },
};

export const measure: Measurement = (bench) =>
  bench.rounds({
    async prepare({ app }) {
      await app.signInAs('trainer');
      await app.store('coaching.draft.v1.usr_trainer.template.new.0', JSON.stringify(draft));
    },
    async round({ page, button, visit, timeKey }) {
      await visit('/more/coaching', /Создать свой шаблон/);
      await button('＋ Создать свой шаблон').tap();
      const closed = page.getByRole('button', { name: /раскрыть/ });
      await closed.first().waitFor();
      // The locator looks anew on each pass, and an opened exercise no longer matches, so the
      // first match is the next closed one.
      while (await closed.count()) await closed.first().tap();
      // Counts from 0: the fifth such field, about the middle of the form.
      const weight = page.getByLabel('Подход 3: Вес').nth(4);
      const typed = await timeKey(weight, '5');
      return [tapRow(`A digit typed into a workout of ${EXERCISES} exercises with ${SETS} sets each`, typed)];
    },
  });
