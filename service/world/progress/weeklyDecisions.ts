/*
 * Turns a weekly report into the texts and scores that explain it: a dossier for any given report,
 * and the decision that holds in the current week. Both begin with the verdict on the report,
 * which picks the wording, and share the lines on measurements, food and training. The current
 * decision adds a body response index, which mixes the verdict's score with what the last seven
 * full days show of food, training and sleep. Nothing is kept here between calls, so a replaced
 * report shows in the next payload.
 */
import { addDays } from '@/lib/localDay';
import { formatNumber, roundTo } from '@/lib/numbers';
import { eveningsOf } from '../evenings';
import type { Member } from '../member';
import { DAY_INDICES, planDateOf, planToday, weekKeyOf } from '../plan/planCalendar';
import { trainingStatePayload, workoutOf } from '../plan/trainingLog';
import { eatenOn } from '../seededDays';
import { sameTargets, verdictOf } from './verdict';
import { bodyChange, previousReport, reportsInOrder, type WeeklyReport } from './weeklyReports';

/**
 * Tone and score must agree with the limits in toneOf (75 and 50), because the body card takes its
 * tone from here while the cards beside it get theirs from toneOf.
 */
const VERDICTS = {
  progress: {
    title: 'План работает',
    summary: 'Замеры идут к цели. Продолжаем в том же темпе.',
    action: 'Отмечай еду каждый день, чтобы вывод следующей недели был точнее.',
    tone: 'good',
    score: 82,
  },
  stall: {
    title: 'Неделя без заметных перемен',
    summary: 'Замеры почти не изменились. Одной недели мало, чтобы менять план резко.',
    action: 'Взвешивайся утром, до еды: так меньше случайных колебаний.',
    tone: 'warning',
    score: 58,
  },
  regress: {
    title: 'Замеры ушли от цели',
    summary: 'Это бывает от соли, сна и усталости. Проверим на следующей неделе.',
    action: 'Вернись к порциям из плана и ложись спать на полчаса раньше.',
    tone: 'bad',
    score: 35,
  },
} as const;

const signed = (value: number) =>
  value === 0 ? 'без изменений' : `${value > 0 ? '+' : '−'}${formatNumber(Math.abs(value))}`;

function factsOf(member: Member, report: WeeklyReport): string[] {
  const previous = previousReport(member, report);
  const change = previous ? bodyChange(previous.body, report.body) : {};
  const fact = (name: string, key: 'weight_kg' | 'waist_cm', unit: string) => {
    const since = change[key];
    // The bracket is left out when there is no earlier figure; a known change of 0 still gets one,
    // saying that nothing changed.
    const compared = since === undefined ? '' : ` (${signed(since)} к прошлому замеру)`;
    return `${name}: ${formatNumber(report.body[key])} ${unit}${compared}.`;
  };
  return [fact('Вес', 'weight_kg', 'кг'), fact('Талия', 'waist_cm', 'см')];
}

/**
 * There are three cases: all targets equal, only the macros moved, or the energy moved. Going from
 * 2000 to 1950 kcal names both figures, whatever the macros did.
 */
function foodLine({ targetsBefore: before, targetsAfter: after }: WeeklyReport): string {
  if (sameTargets(before, after)) return 'Калорийность и белок оставили прежними.';
  return before.kcal === after.kcal
    ? 'Калорийность прежняя, белки, жиры и углеводы уточнили по новому весу.'
    : `Калорийность пересчитали по новому весу: ${formatNumber(before.kcal)} → ${formatNumber(after.kcal)} ккал в день.`;
}

/** The chosen days say nothing of a member who has switched training off. */
const workoutsIn = (member: Member, weekIndex: number) =>
  DAY_INDICES.filter((dayIndex) => workoutOf(member, { weekIndex, dayIndex }).items.length > 0).length;

function trainingLine(member: Member, report: WeeklyReport): string {
  // The report's day is the last of its week, so the day after it lies in the week that the
  // decision is for. If the plan has no such day, the line claims no number of workouts.
  const week = planDateOf(member, addDays(report.day, 1))?.weekIndex;
  if (week === undefined) return 'Нагрузку оставили прежней.';
  // This counts the plan as it stands now, whereas the food line uses the targets kept in the
  // report. The training line of an old dossier can therefore change later.
  const days = workoutsIn(member, week);
  return days > 0 ? `Тренировочных дней в неделе: ${days}.` : 'Тренировок в плане нет.';
}

const TRAINING_WHY = 'Нагрузка растёт понемногу, пока в подходах остаются силы.';

/** What followed from a week's report, for the week after it. */
export function dossierPayload(member: Member, report: WeeklyReport) {
  // For a report of the 14th, the source week starts on the 8th and the target week on the 15th.
  const { title, summary, action } = VERDICTS[verdictOf(member, report)];
  return {
    source_week_key: addDays(report.day, -6),
    target_week_key: addDays(report.day, 1),
    headline: title,
    summary,
    nutrition_change: { before: report.targetsBefore, after: report.targetsAfter, why: foodLine(report) },
    training_change: { summary: trainingLine(member, report), why: TRAINING_WHY },
    what_happened: factsOf(member, report),
    kept_unchanged: ['Число приёмов пищи', 'Исключённые продукты'],
    weekly_experiment: { action },
    confidence: { label: previousReport(member, report) ? 'Есть с чем сравнить' : 'Первый замер' },
  };
}

/**
 * An empty list would give NaN, so callers check the length first or pass at least one value.
 */
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length;
const toneOf = (score: number) => (score >= 75 ? 'good' : score >= 50 ? 'warning' : 'bad');

/** The last seven full days, as far as anything is known of them. */
function recentScores(member: Member) {
  const today = member.world.clock.today();
  // Today is left out because it is not over yet; the list runs from yesterday back to seven days
  // ago.
  const days = Array.from({ length: 7 }, (_, back) => addDays(today, -1 - back));
  const fed = days.filter((day) => eatenOn(member, day).length > 0).length;
  // Days without a sleep mark drop out here instead of counting as 0, so the average covers marked
  // nights only.
  const sleep = days.flatMap((day) => eveningsOf(member).get(day)?.sleep_1_5 ?? []);
  const trained = days.filter((day) => {
    const date = planDateOf(member, day);
    return date && trainingStatePayload(member, date.weekIndex).completed_days.includes(date.dayIndex);
  }).length;
  // The seven days may reach into the previous week, while the planned number is that of the
  // current one. Hence the cap at 100 below, and no score when nothing is planned.
  const planned = workoutsIn(member, planToday(member).weekIndex);
  return {
    nutrition: fed > 0 ? Math.round((100 * fed) / 7) : undefined,
    training: planned > 0 ? Math.min(100, Math.round((100 * trained) / planned)) : undefined,
    recovery: sleep.length > 0 ? Math.round(20 * average(sleep)) : undefined,
  };
}

function bodyResponse(member: Member, report: WeeklyReport) {
  const { title, summary, score, tone } = VERDICTS[verdictOf(member, report)];
  const { nutrition, training, recovery } = recentScores(member);
  const factor = (id: string, label: string, value: number | undefined, about: string) => ({
    id,
    label,
    tone: value === undefined ? 'warning' : toneOf(value),
    score: value,
    summary: value === undefined ? 'Пока нет отметок за последние дни' : about,
  });
  // A score of 0 is a known value and stays; only undefined is dropped.
  const known = [nutrition, training, recovery].filter((value) => value !== undefined);
  // The body always counts as one known source of four. With food and sleep known but no training,
  // that is 100 × 3 / 4 = 75, just enough for a high level.
  const quality = roundTo((100 * (known.length + 1)) / 4, 0);
  // The body score is entered twice to weigh double: a stall (58) with nutrition 86 and recovery
  // 80 gives 282 / 4 = 70.5, shown as 71.
  return {
    percent: Math.round(average([score, score, ...known])),
    confidence_percent: quality,
    progress_verdict: { title, body: summary },
    strategy_names: { nutrition_title: 'Еда по плану', training_title: 'Ровная нагрузка' },
    data_quality: { overall_level: quality >= 75 ? 'high' : 'medium', overall_score: quality },
    factor_cards: [
      { id: 'body', label: 'Замеры', tone, score, summary: factsOf(member, report)[0] },
      factor('nutrition', 'Питание', nutrition, 'Дни с отмеченной едой за неделю'),
      factor('training', 'Тренировки', training, 'Сделано из намеченного за неделю'),
      factor('recovery', 'Сон', recovery, 'По вечерним отметкам'),
    ],
  };
}

/** What holds in the current week: the decision of the report before it, or of today's. Empty without one. */
export function currentDecision(member: Member) {
  const report = reportsInOrder(member).at(-1);
  if (!member.planStartDay || !report) return {};
  // In a week that starts on the 15th, a report of the 14th or later holds. One of the 7th is too
  // old, and the result is empty.
  if (report.day < addDays(weekKeyOf(member, planToday(member).weekIndex), -1)) return {};
  const { title, summary, action } = VERDICTS[verdictOf(member, report)];
  const response = bodyResponse(member, report);
  // An average sleep mark of 2 gives 40, which is low; from 2.5, that is 50, it is normal. Without
  // any marks there are no tiers.
  const sleep = recentScores(member).recovery;
  return {
    progress_strategy_explanation: {
      title,
      summary,
      facts: factsOf(member, report),
      food_detail_lines: [foodLine(report)],
      training_detail_lines: [trainingLine(member, report), TRAINING_WHY],
      next_actions: [action],
    },
    body_response_index: response,
    tiers: sleep === undefined ? undefined : { Recovery: sleep < 50 ? 'low' : 'normal' },
  };
}
