/** What the service decided for a week, put into the texts that the overview and the decision panel show. */
import { roundTo } from '@/lib/numbers';
import { shortYmd } from '../figureTexts';
import type { DetailMode } from '../progressState';
import type { ProgressStrategyExplanation, WeeklyDecision } from '../records/weeklyDecision';
import type {
  AppliedWeeklyDossier,
  KnownMacros,
  WeeklyHistoryWeek,
  WeekStrategy,
} from '../records/weeklyHistory';

/**
 * Built by describeWeekDecision and also the input of weekDetailLines, so the two source records
 * travel along with the finished texts.
 */
export interface WeekDecision {
  period: string;
  /** The day from which the decision holds, as "10.03". */
  appliesFrom: string | null;
  title: string;
  summary: string;
  training: string;
  /**
   * Equals `summary` when there was nothing better to say, which lets a view compare the two and
   * print the sentence once.
   */
  reason: string;
  /**
   * True as soon as a dossier or a strategy exists. The targets themselves may still be null and
   * then appear as dashes.
   */
  hasTargets: boolean;
  targetsBefore: KnownMacros | null;
  targetsAfter: KnownMacros | null;
  appliedDossier: AppliedWeeklyDossier | null;
  /**
   * Null also when an explanation exists but was withheld because targets changed without a
   * dossier.
   */
  progressExplanation: ProgressStrategyExplanation | null;
}

/**
 * Merges three sources, the dossier before the week's own strategy, and the current decision last.
 * Any of them may be null, and the texts still come out filled.
 */
export function describeWeekDecision(
  week: WeeklyHistoryWeek | null,
  dossier: AppliedWeeklyDossier | null,
  current: WeeklyDecision | null,
): WeekDecision {
  const strategy = week?.strategy ?? null;
  const targetsChanged = !!strategy?.targets_changed;
  // The week's own explanation comes first. The current decision may stand in for the current week
  // only, since it would tell other weeks something that isn't about them.
  const explanation =
    strategy?.progress_strategy_explanation ??
    (week?.is_current ? current?.progress_strategy_explanation : null) ??
    null;
  // It would explain other targets than those that the panel shows.
  const progressExplanation = targetsChanged && !dossier ? null : explanation;
  const reason = strategyChangeReason(strategy);

  // Texts fall back with `||`, so an empty one counts as missing. Targets fall back with `??` as
  // whole objects: a dossier with only kcal in `after` leaves the other three unknown and doesn't
  // borrow them from the strategy.
  return {
    period: weekRangeText(week),
    appliesFrom: dossier && shortYmd(dossier.target_week_key),
    title:
      dossier?.headline ||
      (targetsChanged ? 'КБЖУ изменены в активном плане' : progressExplanation?.title) ||
      'Что произошло с планом недели',
    summary:
      dossier?.summary ||
      (targetsChanged
        ? 'Показано фактическое изменение между активными ревизиями плана.'
        : progressExplanation?.summary) ||
      reason,
    training: dossier?.training_change.summary || explanationTrainingLine(progressExplanation),
    reason: dossier?.nutrition_change.why || reason,
    hasTargets: !!(dossier ?? strategy),
    targetsBefore: dossier?.nutrition_change.before ?? strategy?.targets_before ?? null,
    targetsAfter: dossier?.nutrition_change.after ?? strategy?.targets_after ?? null,
    appliedDossier: dossier,
    progressExplanation,
  };
}

export function weekDetailLines(decision: WeekDecision, mode: DetailMode): string[] {
  const { appliedDossier, progressExplanation } = decision;
  return appliedDossier
    ? appliedDossierDetailLines(appliedDossier, mode)
    : explanationDetailLines(progressExplanation, mode);
}

/** "03-09 - 03-15" */
export function weekRangeText(week: WeeklyHistoryWeek | null): string {
  // Cuts off the year: "2025-03-10" becomes "03-10". An empty date stays empty and counts as
  // missing below.
  const start = week?.start_ymd.slice(5);
  const end = week?.end_ymd.slice(5);
  if (start) return end ? `${start} - ${end}` : `с ${start}`;
  return week?.is_current ? 'текущая неделя' : 'выбранная неделя';
}

/**
 * The order of the checks matters: without a comparison the change flag isn't looked at, and
 * drivers are searched only once the targets are known to have changed.
 */
export function strategyChangeReason(strategy: WeekStrategy | null): string {
  if (!strategy) return 'Для этой недели нет сохранённого решения стратегии.';
  if (!strategy.comparison_available)
    return 'Это первая сохранённая ревизия недели: цели показаны без сравнения с прошлой версией.';
  if (!strategy.targets_changed) return 'КБЖУ оставили без изменений.';
  const driver = DRIVERS.find(([code]) => strategy.change_drivers.includes(code));
  return driver?.[1] ?? 'КБЖУ изменились в активной ревизии плана.';
}

/** The first that applies is named. */
const DRIVERS = [
  ['weekly_kcal_adjust_changed', 'Калорийность изменилась по итогам недельного решения.'],
  ['training_factor_changed', 'КБЖУ изменились из-за новой расчётной тренировочной нагрузки.'],
  ['active_block_changed', 'КБЖУ изменились вместе со сменой этапа программы.'],
] as const;

/**
 * Looked up before any word is replaced, so a code has to be the entire line, apart from spaces
 * around it.
 */
const WHOLE_LINES = new Map([
  ['repeat_week_strategy', 'Повторяем стратегию недели без резких движений.'],
  [
    'increase_checkin_and_food_confirmation',
    'Главный следующий шаг - чаще отмечать еду, чек-ины и тренировки.',
  ],
]);

/** Among the service's sentences there are codes, and codes within sentences. */
export function humanizeExplanationLine(line: string): string {
  // Underscores have to go first: to a regular expression they are letters of a word, so `\b`
  // would find no "gate" within "checkin_gate_preview".
  return (
    WHOLE_LINES.get(line.trim()) ??
    line
      .trim()
      .replaceAll('_', ' ')
      .replace(/\bpreview\b/gi, 'предварительный план')
      .replace(/\bgate\b/gi, 'проверка безопасности')
      .replace(/\bcheckin\b/gi, 'чек-ин')
  );
}

/** Each list by itself: what two lists say stays twice. */
const humanized = (...lists: string[][]) =>
  lists.flatMap((lines) => [...new Set(lines)]).map(humanizeExplanationLine);

/**
 * The lists are searched from the most specific to the most general, and the first line that
 * mentions training wins. Lines from the training lists have to mention it too.
 */
export function explanationTrainingLine(explanation: ProgressStrategyExplanation | null): string {
  const lines = explanation && [
    ...explanation.training_detail_lines,
    ...explanation.details.training,
    ...explanation.facts,
    ...explanation.decision_lines,
    ...explanation.preview_lines,
  ];
  const line = lines?.find((text) => /трениров|силов|нагруз/i.test(text));
  return line ? humanizeExplanationLine(line) : 'Вывод по нагрузке появится после тренировочных отметок.';
}

const MAX_DETAIL_LINES = 4;

/**
 * Stems instead of whole words, so that any ending fits. The patterns carry no `g` flag, with
 * which `test` would remember its position and give different answers for the same line.
 */
const ABOUT: Record<DetailMode, RegExp> = {
  training: /трениров|силов|нагруз|восстанов|deload|отдых|чек-ин/i,
  nutrition: /питан|еда|ккал|калори|бел|углев|жир|рацион|подтверж|пищев|отклик|не режем|не снижать/i,
};

/** The lines written for that side; without any, the general ones that speak of it, or else all of those. */
export function explanationDetailLines(
  explanation: ProgressStrategyExplanation | null,
  mode: DetailMode,
): string[] {
  if (!explanation) return [];
  const { details, facts, decision_lines, preview_lines, next_actions } = explanation;
  // Repeats are dropped within each list before codes are translated, so a sentence that stands in
  // both lists appears twice.
  const own =
    mode === 'training'
      ? humanized(explanation.training_detail_lines, details.training)
      : humanized(explanation.food_detail_lines, details.food);
  const general = humanized(facts, decision_lines, preview_lines, next_actions);
  // Tests the translated lines: a code with "checkin" fits the training side only because it has
  // become "чек-ин" by now.
  const fitting = general.filter((line) => ABOUT[mode].test(line));
  // `find` takes the first list that isn't empty, so own and borrowed lines are never mixed. The
  // limit comes last and keeps the first four.
  return ([own, fitting].find((lines) => lines.length) ?? general).slice(0, MAX_DETAIL_LINES);
}

/**
 * Only the dossier speaks here; the explanation isn't mixed in, even where a side has no lines.
 */
export function appliedDossierDetailLines(dossier: AppliedWeeklyDossier, mode: DetailMode): string[] {
  const { training_change: training, what_happened: happened, nutrition_change: nutrition } = dossier;
  const lines = mode === 'training' ? [training.summary, training.why] : [...happened, nutrition.why];
  // Empty texts go before the cut, so they take no place among the four. The nutrition reason
  // stands last: after four things that happened there is no room for it.
  return lines.filter(Boolean).slice(0, MAX_DETAIL_LINES);
}

/**
 * Only an unknown target becomes a dash; a target of 0 is shown as a number. Calories are rounded
 * to whole ones, grams to one decimal.
 */
export function strategyTargetText(targets: KnownMacros | null, key: keyof KnownMacros): string {
  const target = targets?.[key] ?? null;
  if (target === null) return '—';
  return key === 'kcal' ? `${roundTo(target, 0)} ккал` : `${roundTo(target, 1)} г`;
}
