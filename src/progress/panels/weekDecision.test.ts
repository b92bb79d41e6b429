/*
 * Tests how a week's strategy, an applied dossier and the current decision are combined into
 * texts, and which of them wins. The inputs are sparse raw records sent through the readers, which
 * fill in the fields left out. The later tests take the helpers for detail lines, codes and target
 * figures by themselves.
 */
import { readWeeklyDecision } from '../records/weeklyDecision';
import { readDossiers, readHistoryWeeks } from '../records/weeklyHistory';
import {
  describeWeekDecision,
  humanizeExplanationLine,
  strategyTargetText,
  weekDetailLines,
} from './weekDecision';

/**
 * The food line is there twice to show that repeats within a list are dropped. Of the facts, only
 * the second speaks of training.
 */
const explanation = {
  title: 'Неделя прошла ровно',
  summary: 'План остаётся.',
  food_detail_lines: ['Белок в норме', 'Белок в норме'],
  facts: ['Вес стоит', 'Нагрузка выросла'],
};

/**
 * With no strategy given the week has none, which is a case of its own and not the same as
 * unchanged targets.
 */
const weekWith = (strategy?: object, is_current = false) =>
  readHistoryWeeks([
    { week_key: '2025-03-10', start_ymd: '2025-03-10', end_ymd: '2025-03-16', is_current, strategy },
  ])[0]!;

const dossier = readDossiers([
  {
    target_week_key: '2025-03-17',
    headline: 'Калории ниже',
    summary: 'Темп подходит.',
    nutrition_change: { after: { kcal: 2060 }, why: 'Шагов меньше' },
    training_change: { summary: 'Объём тот же' },
    what_happened: ['Еда отмечена', 'Сон ровный'],
  },
])[0]!;

test('changed targets without an applied decision are shown with their reason, but not explained', () => {
  // Two drivers are named, the block first. The reason still speaks of training, because the order
  // of DRIVERS decides and not that of the record.
  const strategy = {
    comparison_available: true,
    targets_changed: true,
    change_drivers: ['active_block_changed', 'training_factor_changed'],
    targets_after: { kcal: 2100 },
    progress_strategy_explanation: explanation,
  };
  expect(describeWeekDecision(weekWith(strategy), null, null)).toMatchObject({
    title: 'КБЖУ изменены в активном плане',
    summary: 'Показано фактическое изменение между активными ревизиями плана.',
    reason: 'КБЖУ изменились из-за новой расчётной тренировочной нагрузки.',
    targetsAfter: { kcal: 2100 },
    progressExplanation: null,
  });
});

test('the current decision explains the current week, and no other', () => {
  // The same decision is offered to a current and to another week; only `is_current` differs
  // between the two calls.
  const current = readWeeklyDecision({ progress_strategy_explanation: explanation });
  expect(describeWeekDecision(weekWith(undefined, true), null, current)).toMatchObject({
    title: 'Неделя прошла ровно',
    summary: 'План остаётся.',
    training: 'Нагрузка выросла',
  });
  // Without a strategy the reason also has to serve as the summary.
  expect(describeWeekDecision(weekWith(), null, current)).toMatchObject({
    title: 'Что произошло с планом недели',
    summary: 'Для этой недели нет сохранённого решения стратегии.',
    hasTargets: false,
    progressExplanation: null,
  });
});

test('an applied decision speaks for itself', () => {
  // The strategy says that targets changed, yet the dossier's headline is expected instead of the
  // fixed title for that case.
  const decision = describeWeekDecision(weekWith({ targets_changed: true }), dossier, null);
  expect(decision).toMatchObject({
    period: '03-10 - 03-16',
    appliesFrom: '17.03',
    title: 'Калории ниже',
    reason: 'Шагов меньше',
    training: 'Объём тот же',
  });
  // The reason for the nutrition change follows what happened. The training side has no reason,
  // and the empty text is left out.
  expect(weekDetailLines(decision, 'nutrition')).toEqual(['Еда отмечена', 'Сон ровный', 'Шагов меньше']);
  expect(weekDetailLines(decision, 'training')).toEqual(['Объём тот же']);
});

test('a side without lines of its own borrows the general ones that speak of it, or else all', () => {
  const linesOf = (lines: object, mode: 'nutrition' | 'training') =>
    weekDetailLines(
      describeWeekDecision(weekWith({ progress_strategy_explanation: lines }), null, null),
      mode,
    );
  // Three steps of the search: food has a line of its own, training borrows the one fact that
  // mentions load, and where no fact mentions training all facts are returned.
  expect(linesOf(explanation, 'nutrition')).toEqual(['Белок в норме']);
  expect(linesOf(explanation, 'training')).toEqual(['Нагрузка выросла']);
  expect(linesOf({ facts: ['Вес стоит', 'Сон ровный'] }, 'training')).toEqual(['Вес стоит', 'Сон ровный']);
});

// A known code becomes a sentence, an unknown one is translated word by word whatever its case,
// and a plain sentence is only trimmed.
test.each([
  ['repeat_week_strategy', 'Повторяем стратегию недели без резких движений.'],
  ['checkin_gate_PREVIEW', 'чек-ин проверка безопасности предварительный план'],
  [' Больше шагов ', 'Больше шагов'],
])('%j is read as "%s"', (line, text) => expect(humanizeExplanationLine(line)).toBe(text));

// 2059.5 kcal is rounded to 2060, 62.5 g keeps its half, and 62 g gets no ".0".
test('targets keep their half grams, and what is unknown is a dash', () => {
  const targets = { kcal: 2059.5, protein: 62.5, fat: 62, carbs: null };
  const texts = (['kcal', 'protein', 'fat', 'carbs'] as const).map((key) => strategyTargetText(targets, key));
  expect(texts).toEqual(['2060 ккал', '62.5 г', '62 г', '—']);
});
