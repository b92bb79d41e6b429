/*
 * Builds a seven-paragraph explanation of a training week from the plan, the profile and the
 * week's days. Free wording from these sources is lower-cased and matched against tables of
 * patterns, which yield keys into the ready paragraphs. The plan is asked before the profile, and
 * each choice has a default, so incomplete data still gives a full message.
 */
import { firstPresent, isRecord, readList, readPath, readRecord } from '@/lib/read';
import { _logicWeekIndex } from './planWeekIndex';
import {
  CLOSING_PARAGRAPH,
  EXPERIENCE_PARAGRAPHS,
  focusParagraph,
  GOAL_PARAGRAPHS,
  RETURNING_PARAGRAPHS,
  STATE_PARAGRAPHS,
  weekStageOf,
} from './trainingWeekTexts';
import { lowerText } from './workoutKind';

export interface TrainingWeekLogic {
  title: string;
  subtitle: string;
  /** Paragraphs with an empty line between them. */
  message: string;
}

/**
 * Patterns match anywhere in lower-case text. Where meaningOf reads the table the first matching
 * row wins, so the order of rows matters.
 */
type Meanings<Meaning> = [wording: RegExp, meaning: Meaning][];

const EXPERIENCES: Meanings<keyof typeof EXPERIENCE_PARAGRAPHS> = [
  [/advanced|expert|pro|опытный|продвинутый|профи/, 'advanced'],
  [/intermediate|medium|средний|занимался|база/, 'intermediate'],
  [/beginner|new|нович|начина/, 'beginner'],
];
const GOALS: Meanings<keyof typeof GOAL_PARAGRAPHS> = [
  [/cut|fat_loss|lose|weight_loss|похудение|сушка|снизить вес/, 'cut'],
  [/gain|mass|набор|масса|мышцы/, 'gain'],
  [/recomp|рекомпозиция/, 'recomp'],
];
/**
 * The word "regressing" does not contain "progress", so it passes the first row and reaches the
 * third.
 */
const TRENDS: Meanings<keyof typeof STATE_PARAGRAPHS> = [
  [/progress|улучш/, 'progressing'],
  [/stall|плато/, 'stalled'],
  [/regress|регресс/, 'regressing'],
];
/**
 * Here all matching rows count, in order of priority. "walk" stands in two rows and names both
 * recovery and cardio.
 */
const FOCUSES: Meanings<string> = [
  [/recovery|mobility|walk|rest|ходьб|мобил|восстанов|растяж/, 'восстановление и мобилити'],
  [/leg|squat|lunge|hip|glute|quad|hamstring|ног|ягод|бедр|присед|выпад/, 'нижняя часть тела'],
  [/push|press|chest|shoulder|triceps|жим|груд|плеч|трицепс/, 'жимовые мышцы'],
  [/pull|row|back|lat|biceps|тяга|спин|бицепс/, 'тяговые мышцы и спина'],
  [/core|abs|plank|кор|пресс|планк/, 'кор и контроль корпуса'],
  [/cardio|zone|walk|run|bike|кардио|ходьб|вел/, 'кардио-нагрузка без перегруза'],
];
const FOCUSES_NAMED = 3;

/** Why this week's training looks the way it does, for when the service sends no words of its own. */
export function buildTrainingWeekLogic(sources: {
  apiPlan: unknown;
  profile: unknown;
  week: readonly unknown[];
}): TrainingWeekLogic {
  const { apiPlan, profile, week } = sources;
  const { title, subtitle, paragraph } = weekStageOf(_logicWeekIndex(apiPlan));
  // The order here is the order in the message.
  const paragraphs = [
    paragraph,
    EXPERIENCE_PARAGRAPHS[_logicExperience(profile, apiPlan)],
    RETURNING_PARAGRAPHS[_logicReturning(profile, apiPlan) ? 'afterBreak' : 'withoutBreak'],
    focusParagraph(_logicFocusFromWeek(week)),
    GOAL_PARAGRAPHS[_logicGoal(profile, apiPlan)],
    STATE_PARAGRAPHS[_logicTrainingState(apiPlan)],
    CLOSING_PARAGRAPH,
  ];
  return { title, subtitle, message: paragraphs.join('\n\n') };
}

/**
 * The profile is asked only when the plan has no text at all. A plan text that matches no pattern
 * gives 'unknown', whatever the profile says.
 */
function _logicExperience(profile: unknown, plan: unknown) {
  const text =
    wordingAt(plan, 'experience') ||
    wordingAt(profile, 'goal.experience', 'experience', 'training.experience', 'basic.experience');
  return meaningOf(text, EXPERIENCES) ?? 'unknown';
}

function _logicGoal(profile: unknown, plan: unknown) {
  const text =
    wordingAt(plan, 'goal', 'active_goal') || wordingAt(profile, 'goal.goal', 'goal', 'basic.goal');
  return meaningOf(text, GOALS) ?? 'maintenance';
}

function _logicReturning(profile: unknown, plan: unknown): boolean {
  const text =
    wordingAt(plan, 'returning') || wordingAt(profile, 'goal.returning', 'returning', 'training.returning');
  // Anything outside this list counts as returning, for example '1_3m'. A boolean false arrives as
  // the text 'false'.
  return !['', 'none', 'no', 'false', '0', 'нет'].includes(text);
}

/**
 * The order of checks is the priority: low recovery hides low engagement, and both hide the weekly
 * trend.
 */
function _logicTrainingState(plan: unknown) {
  const recoveryTier = wordingAt(
    plan,
    'progress_analysis.tiers.Recovery',
    'progress_analysis.tiers.R',
    'weekly_decision.tiers.Recovery',
    'policy_summary.tiers.Recovery',
  );
  if (/low|низ/.test(recoveryTier)) return 'low_recovery';

  const completed = firstPresent(readRecord(plan).training_state, [
    'completed_days',
    'completed_day_indices',
  ]);
  // A missing list counts as no finished days. In week 1, [0] gives low engagement while [0, 2]
  // goes on to the status; week 0 is exempt because there has been little time to train.
  if (readList(completed).length <= 1 && _logicWeekIndex(plan) > 0) return 'low_engagement';

  const status = wordingAt(
    plan,
    'progress_week.status',
    'weekly_status.status',
    'progress_analysis.weekly_status',
  );
  return meaningOf(status, TRENDS) ?? 'stable';
}

/**
 * Joins the words of all days into one text, so a group is named once however many days train it.
 * No words at all and words that match nothing have different fallbacks.
 */
function _logicFocusFromWeek(week: readonly unknown[]): string {
  const text = lowerText(week.flatMap(wordsOfDay).join(' '));
  if (!text) return 'калибровка режима, восстановление и техника';
  const found = FOCUSES.filter(([wording]) => wording.test(text)).map(([, phrase]) => phrase);
  return found.slice(0, FOCUSES_NAMED).join(', ') || 'общая силовая база и техника';
}

function wordsOfDay(day: unknown): unknown[] {
  const { kind, type, title, notes, items } = readRecord(readRecord(day).workout);
  const itemWords = readList(items)
    .map(readRecord)
    .flatMap((item) => [
      item.name,
      item.pattern,
      ...readList(item.primary_muscles),
      ...readList(item.secondary_muscles),
    ]);
  return [kind, type, title, notes, ...itemWords];
}

/** The first of the paths that holds a text: "goal" is one in old profiles, and a section in new ones. */
function wordingAt(record: unknown, ...paths: string[]): string {
  // Sections are dropped before the choice, so with { goal: {}, basic: { goal: 'Рекомпозиция' } }
  // the search goes on to basic.goal.
  return lowerText(...paths.map((path) => readPath(record, path)).filter((value) => !isRecord(value)));
}

function meaningOf<Meaning>(text: string, meanings: Meanings<Meaning>): Meaning | undefined {
  return meanings.find(([wording]) => wording.test(text))?.[1];
}
