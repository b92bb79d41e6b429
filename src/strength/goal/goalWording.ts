/*
 * Puts the goal's codes and levels into the words shown to the member. The code tables become
 * lookup functions through wordsFor, each with a fallback for a code it does not list. standingOf
 * merges the saved state with the day's focus into ready level texts, and the interpretation it
 * picks can then go to showConclusion for a fuller account in an alert.
 */
import { type JsonRecord, readPath, readText } from '@/lib/read';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { readLevel } from '@/lib/strength/strengthResolvedState';
import { alerts } from '@/platform/alerts';
import type { StrengthFocus } from '../calendar/strengthFocus';
import { getLevelText } from '../loads';

/**
 * Looking up through a Map finds only the listed codes: a code such as "constructor" gets the
 * fallback and not a property inherited from Object. In the progress titles, 'ok' gives "Идём
 * спокойно" and an unlisted code "Ждём факт".
 */
const wordsFor = (words: Record<string, string>, otherwise: string) => (code: unknown) =>
  new Map(Object.entries(words)).get(readText(code)) ?? otherwise;

export const getProgressStatusTitle = wordsFor(
  {
    unknown_resolved: 'Уровень найден',
    too_easy: 'Было легко',
    ready_to_progress: 'Можно прогрессировать',
    too_heavy: 'Нагрузка завышена',
    needs_repeat: 'Лучше повторить',
    ok: 'Идём спокойно',
  },
  'Ждём факт',
);

const getProgressActionText = wordsFor(
  {
    raise_start: 'Следующий старт будет немного выше.',
    lower: 'Следующая нагрузка будет мягче.',
    repeat: 'Система повторит уровень без повышения.',
    keep: 'Система оставит спокойную прогрессию.',
  },
  'План ждёт следующий честный чек-ин.',
);

export const getResolvedSourceTitle = wordsFor(
  {
    latest_checkin: 'По последнему чек-ину',
    manual_goal: 'По ручной настройке',
    unknown: 'Уровень ещё неизвестен',
  },
  'Состояние цели',
);

export type Standing = ReturnType<typeof standingOf>;

/** Where the member stands. The day's reading comes first: a saved result renews the plan, not the goal. */
export function standingOf(goal: StrengthGoal, focus: StrengthFocus | null) {
  // Null while the goal has no resolved state; what the focus holds can still supply the observed
  // and the next level.
  const state = goal.resolved_state;
  // The || passes over an empty id as well as a missing one, and the goal's own exercise is the
  // last resort.
  const exerciseId = state?.exercise_id || focus?.exercise_id || goal.exercise_id;
  // One interpretation is taken whole. If the day's has no next_level, the next step falls back to
  // the state's recommended level, not to the interpretation kept in the state. The manual level
  // comes from the state alone.
  const interpretation = focus?.progress_interpretation ?? state?.progress_interpretation ?? null;
  return {
    interpretation,
    manual: getLevelText(state?.manual_current_level, exerciseId),
    observed: getLevelText(readLevel(interpretation?.inferred_level) ?? state?.observed_level, exerciseId),
    next: getLevelText(readLevel(interpretation?.next_level) ?? state?.recommended_next_level, exerciseId),
  };
}

/**
 * Needs an interpretation, which GoalCard ensures by drawing the line that calls this only when
 * there is one. Unlisted status and action codes still give a sentence each through their
 * fallbacks.
 */
export function showConclusion(interpretation: JsonRecord) {
  const paragraphs = [
    getProgressStatusTitle(interpretation.status),
    readText(interpretation.explanation_ru),
    getProgressActionText(readPath(interpretation, 'adjustment.action')),
  ];
  alerts.show('Вывод системы', paragraphs.join('\n\n'));
}

/**
 * The line breaks inside the template are part of the text and make the paragraphs of the alert.
 */
const GOAL_INFO = `Силовая цель — это выбранное упражнение, которое система встраивает в обычный тренировочный план.

Если цель включена:
• выбранное упражнение становится главным упражнением силового дня;
• похожие упражнения снижаются, чтобы не перегрузить ту же мышечную группу;
• чек-ин результата влияет на следующие силовые дни;
• если нагрузка оказалась завышенной, система делает следующий день мягче.

Если упражнение выбрано:
план получает конкретную дисциплину: подтягивания с весом, жим, присед, становую и т.д.

Если силовая цель выключена:
обычный план тренировок остаётся, но отдельная силовая цель, календарь и силовой чек-ин не добавляются.`;

export const showStrengthGoalInfo = () => alerts.show('Как работает силовая цель', GOAL_INFO);
