import { isPresent, readList, readPath, readRecord, readText } from '@/lib/read';
import type { TrainingWeekLogic } from '../../workout/trainingWeekLogic';

export interface WeekStrategyRibbonContent {
  title: string;
  summary: string;
  primaryFoodLine: string;
  primaryTrainingLine: string;
  responsePercentText: string;
}

/** A line that says what happens to the calories goes before general advice. */
const TELLING_FOOD_LINE = /пищевой отклик|калории считаем|не режем|не снижать калории|вечерний быстрый/i;

/** The service's words on the week, else our own, so there is always something to show. */
export function ribbonContentOf(plan: unknown, logic: TrainingWeekLogic): WeekStrategyRibbonContent {
  const {
    body_response_index: index,
    next_week_user_explanation,
    progress_strategy_explanation,
  } = readRecord(plan);
  const brief = readRecord(readPath(index, 'plan_brief'));
  const explanation = readRecord(next_week_user_explanation);
  const progress =
    progress_strategy_explanation ?? readPath(plan, 'orchestrator_policy.progress_strategy_explanation');
  const note = (topic: string) => readText(readPath(index, `compact_notes.${topic}.text`));
  const name = (topic: string) => readText(readPath(index, `strategy_names.${topic}_title`));
  const detailLines = (topic: string) => [
    ...cleanStrategyLines(explanation[`${topic}_detail_lines`]),
    ...cleanStrategyLines(readPath(explanation, `details.${topic}`)),
  ];

  const summary = firstGiven(
    note('body_response'),
    brief.body_response,
    explanation.overall_summary,
    explanation.summary,
    readPath(progress, 'summary'),
    logic.message,
    logic.subtitle,
  );
  const focusLine = firstGiven(brief.focus, readPath(index, 'next_action'));
  const foodLines = [name('nutrition'), ...detailLines('food')].filter(Boolean);
  const trainingLines = [name('training'), ...detailLines('training')];
  const fallbackLines = [
    ...cleanStrategyLines(explanation.decision_lines),
    ...cleanStrategyLines(explanation.preview_lines),
    logic.subtitle,
  ];

  return {
    title: firstGiven(brief.title, name('week'), explanation.title, 'Стратегия недели'),
    summary,
    primaryFoodLine: note('nutrition') || pickPrimaryFoodStrategyLine(foodLines, focusLine),
    primaryTrainingLine: firstGiven(note('training'), ...trainingLines, ...fallbackLines),
    responsePercentText: percentText(readPath(index, 'percent')),
  };
}

/** A value of blanks alone counts as given, and leaves the text empty. */
const firstGiven = (...values: unknown[]) => readText(values.find(Boolean));

const cleanStrategyLines = (lines: unknown) => readList(lines).map(readText).filter(Boolean);

function pickPrimaryFoodStrategyLine(lines: string[], focusLine: string): string {
  const telling = lines.find((line) => TELLING_FOOD_LINE.test(line));
  return firstGiven(telling, lines[0], focusLine, 'Питание держим по фактам недели.');
}

function percentText(percent: unknown): string {
  return isPresent(percent) && Number.isFinite(Number(percent)) ? `${Math.round(Number(percent))}%` : '';
}
