/**
 * The profile in the service's words, as the plan tab sends it with its plan request and with edits. The rules
 * differ in details from those of `lib/plan/planQuery`, and profiles of older shapes keep a value in several places.
 */
import { clamp } from '@/lib/numbers';
import { getNutritionBasic, getNutritionGoalStr } from '@/lib/nutrition/targets';
import { firstPositiveNumber, normalizedAvoidFoods } from '@/lib/plan/planQuery';
import { firstPresentAt, firstText, isRecord, readPath, readRecord, readText, valuesAt } from '@/lib/read';

/**
 * Rows are tried from top to bottom and the first matching pattern decides, so the order of rows
 * is part of the meaning.
 */
type Wordings<Meaning> = [RegExp, Meaning][];
type BackendGoal = 'gain' | 'cut' | 'recomp' | 'maintain';
type Equipment = 'none' | 'gym' | 'home_basic';

/**
 * Serves two cases: a day count that is not a number, and a plan request from a profile that does
 * not train.
 */
const DEFAULT_DAYS_PER_WEEK = 4;

/**
 * Where a list goes to `firstPresentAt`, its order is the order of lookup, so moving an entry can
 * change which of two conflicting values is used. The labels differ: they are joined and searched
 * as one text.
 */
const PATHS = {
  weight: ['basic.weight_kg', 'basic.weight', 'weight_kg', 'weight', 'body.weight_kg', 'body.weight'],
  returning: ['returning', 'training.returning', 'training_returning', 'goal.returning'],
  experience: ['goal.experience', 'training.experience', 'training_experience', 'experience'],
  equipment: ['goal.equipment', 'training.equipment', 'training_equipment', 'equipment'],
  mode: ['training.mode', 'workout.mode', 'workout_mode', 'training_mode', 'goal.training_mode'],
  labels: [
    'training.label',
    'training.title',
    'workout.label',
    'workout.title',
    'goal.training_label',
    'goal.training_title',
  ],
  sectionDayCount: [
    'goal.daysPerWeek',
    'goal.days_per_week',
    'training.daysPerWeek',
    'training.days_per_week',
  ],
  preferredDays: [
    'goal.training_days_pref',
    'training_days_pref',
    'trainingDaysPref',
    'training.days_pref',
    'training.daysPref',
  ],
};

/**
 * Order settles wordings that fit two rows: «похудеть, сохранив массу» contains both «пох» and
 * «мас», and gives 'cut' because that row stands earlier.
 */
const GOALS: Wordings<'recomp' | 'maintenance' | 'cut' | 'gain'> = [
  [/рекомп|recomp/, 'recomp'],
  [/поддерж/, 'maintenance'],
  [/пох|суш/, 'cut'],
  [/набор|мас/, 'gain'],
];

/**
 * English codes are anchored and must be the whole wording, while Russian stems match anywhere in
 * it: «сбросить жир» gives 'cut'.
 */
const BACKEND_GOALS: Wordings<BackendGoal> = [
  [/^(gain|bulk|muscle)$|набор|масс/, 'gain'],
  [/^(cut|fat_loss|weight_loss)$|пох|суш|жир/, 'cut'],
  [/^(recomp|body_recomposition|recomposition)$|рекомп/, 'recomp'],
  [/^(maintain|maintenance)$|поддерж/, 'maintain'],
];
/**
 * Short codes are looked at before human titles, which serve when no code is understood.
 */
const GOAL_RECORD_FIELDS = ['code', 'id', 'value', 'goal', 'type', 'key', 'title', 'label'];

/**
 * The dash in «1–2 года» may be a hyphen or an en dash. The word "beginner" needs no row, since
 * `experienceToParam` falls back to it.
 */
const EXPERIENCES: Wordings<'beginner' | 'intermediate' | 'advanced'> = [
  [/опыта нет|нович/, 'beginner'],
  [/сред|1[–-]2/, 'intermediate'],
  [/продвин|опытн|advanced/, 'advanced'],
  [/intermediate/, 'intermediate'],
];

/**
 * The last row has to stay last: its bare `3m` would also match "1_3m", which the row above takes
 * first. "3m_plus" has neither a 1 nor a 2 in it, so it gets through to the end.
 */
const BREAKS: Wordings<'none' | '2_4w' | '1_3m' | '3m_plus'> = [
  [/нет|none|0/, 'none'],
  [/2.*4|4.*2/, '2_4w'],
  [/1.*3|3.*1/, '1_3m'],
  [/3.*(\+|более|plus)|(\+|более|plus).*3|3m/, '3m_plus'],
];

/**
 * Stems, so that endings do not matter: /орех/ covers both «орех» and «орехи».
 */
const FOOD_BY_ALLERGY: Wordings<string> = [
  [/яйц/, 'eggs'],
  [/рыб/, 'fish'],
  [/морепр/, 'seafood'],
  [/орех/, 'nuts'],
  [/мол|лакт/, 'dairy'],
  [/глют|пшен/, 'gluten'],
];

export const getGoalStr = getNutritionGoalStr;

/**
 * Only the number 2 as `version` selects the nested field; any other value, or none, reads the
 * top-level one.
 */
export function getExperienceStr(profile: unknown): string {
  return readText(readPath(profile, readRecord(profile).version === 2 ? 'goal.experience' : 'experience'));
}

function getReturningStr(profile: unknown): string {
  return readText(firstPresentAt(profile, PATHS.returning));
}

/** 0 when the profile has no weight. */
export function profileWeightKg(profile: unknown): number {
  // The nutrition reader's values go first, and the raw paths only fill in when neither of them is
  // a positive number.
  const { weight_kg, weight } = getNutritionBasic(profile);
  return firstPositiveNumber(weight_kg, weight, ...valuesAt(profile, PATHS.weight));
}

export function goalToParam(goal: string) {
  return meaningOf(goal, GOALS) ?? 'maintenance';
}

export function experienceToParam(experience: unknown) {
  return meaningOf(experience, EXPERIENCES) ?? 'beginner';
}

/** How long the member has been away from training. */
export function returningToParam(returning: string) {
  // An empty or unknown wording counts as no break.
  return meaningOf(returning, BREAKS) ?? 'none';
}

/** The goal for links and edits, where the plan request's "maintenance" is spelled "maintain". */
export function resolveBackendGoal(profile: unknown, plan: unknown): BackendGoal {
  // The plan's goal wins over the profile's. It may be plain text or a record with the wording in
  // one of several fields.
  const goal = firstPresentAt(plan, ['goal', 'active_goal']) ?? getGoalStr(profile);
  const wordings = isRecord(goal) ? valuesAt(goal, GOAL_RECORD_FIELDS) : [goal];
  // Looks for the first wording that has a meaning, not the first that is present. With `{ code:
  // 'x7', title: 'Набор массы' }` the code matches nothing and the title still gives 'gain'.
  const named = wordings.map((wording) => meaningOf(wording, BACKEND_GOALS)).find(Boolean);
  const own = goalToParam(getGoalStr(profile));
  // The profile's own goal is the fallback for a plan goal that no row recognises. Its other three
  // values are spelled alike in both vocabularies, so only "maintenance" is renamed.
  return named ?? (own === 'maintenance' ? 'maintain' : own);
}

export function avoidFoodsFromProfile(profile: unknown): string[] {
  return normalizedAvoidFoods(profile, FOOD_BY_ALLERGY);
}

/** "1,5": the weekdays from 0 to 6, ascending. */
export function trainingDaysPrefFromProfile(profile: unknown): string | null {
  // Blank pieces must go before `Number`, which turns an empty string into 0 and would add weekday
  // 0.
  const named = readText(firstPresentAt(profile, PATHS.preferredDays))
    .split(',')
    .filter(readText)
    .map(Number);
  // Walking the fixed list sorts, removes duplicates and drops numbers out of range in one step:
  // "5,1,1,9" becomes "1,5". With no valid day the joined text is empty and becomes null.
  return [0, 1, 2, 3, 4, 5, 6].filter((day) => named.includes(day)).join(',') || null;
}

/** For the plan request, in its order. A profile that names no equipment does not train, and still sends 4 days. */
export function requestTrainingParams(profile: unknown) {
  // A count that cannot be read becomes NaN. That does not switch training off, as `NaN <= 0` is
  // false, and `daysPerWeek` later turns it into 4.
  const dayCount = Number(
    firstPresentAt(profile, [
      ...PATHS.sectionDayCount,
      ...[
        'training_days',
        'training_days_per_week',
        'days_per_week',
        'daysPerWeek',
        'workouts_per_week',
        'workoutsPerWeek',
      ],
    ]),
  );
  // A label that says there is no training overrides any equipment the profile still names.
  const isLabelledOff = lowerCase(valuesAt(profile, PATHS.labels).join(' ')).includes('без трениров');
  const named = isLabelledOff ? 'none' : (firstPresentAt(profile, PATHS.equipment) ?? 'none');
  const equipment = equipmentOf(profile, named, dayCount);
  return {
    days_per_week: equipment === 'none' ? DEFAULT_DAYS_PER_WEEK : daysPerWeek(dayCount),
    experience: experienceToParam(firstPresentAt(profile, PATHS.experience)),
    equipment,
    training_days_pref: trainingDaysPrefFromProfile(profile),
    returning: returningToParam(getReturningStr(profile)),
  };
}

/** For edits: the plan's own values come first, no equipment named means training at home, and none means 0 days. */
export function planTrainingParamsFromProfile(profile: unknown, plan: unknown) {
  const planned = readRecord(plan);
  // `??` keeps a planned 0, which then makes the equipment 'none'. Top-level fields are read
  // before the sections here, the reverse of `requestTrainingParams`, so the two can differ for a
  // profile that holds both.
  const dayCount = Number(
    planned.days_per_week ??
      firstPresentAt(profile, [
        'days_per_week',
        'training_days',
        'workouts_per_week',
        'workoutsPerWeek',
        ...PATHS.sectionDayCount,
      ]),
  );
  // May stay undefined, unlike in `requestTrainingParams`, so that `equipmentOf` can reach its
  // 'home_basic' ending.
  const named =
    planned.equipment ??
    firstPresentAt(profile, ['equipment', 'training_equipment', 'training.equipment', 'goal.equipment']);
  const equipment = equipmentOf(profile, named, dayCount);
  const experiences = valuesAt(profile, ['goal.experience', 'training.experience']);
  // The plan's `returning` is passed on as it is written; only the profile's wording goes through
  // `returningToParam`.
  return {
    days_per_week: equipment === 'none' ? 0 : daysPerWeek(dayCount),
    experience: experienceToParam(firstText(planned.experience, ...experiences, getExperienceStr(profile))),
    equipment,
    returning: readText(planned.returning) || returningToParam(getReturningStr(profile)),
    training_days_pref: trainingDaysPrefFromProfile(profile),
  };
}

/**
 * Any one of three signs means no training: the equipment's name, the training mode, or a day
 * count of 0 or less. A profile with "gym" and 0 days therefore gives 'none'.
 */
function equipmentOf(profile: unknown, named: unknown, dayCount: number): Equipment {
  const isOff =
    /none|no_training|off|disabled/.test(lowerCase(named)) ||
    /^(none|no_training|without_training)$|без трениров/.test(
      lowerCase(firstPresentAt(profile, PATHS.mode)),
    ) ||
    dayCount <= 0;
  if (isOff) return 'none';
  return lowerCase(named).includes('gym') ? 'gym' : 'home_basic';
}

/**
 * 9 becomes 7 and NaN becomes 4. Both callers handle 'none' before this, so a count of 0 or less
 * does not arrive here to be raised to 1.
 */
function daysPerWeek(dayCount: number): number {
  return Number.isFinite(dayCount) ? clamp(dayCount, 1, 7) : DEFAULT_DAYS_PER_WEEK;
}

/**
 * The patterns are written in lower case, so the wording is lowered first. Undefined means that no
 * row matched, and leaves the choice of a default to the caller.
 */
function meaningOf<Meaning>(wording: unknown, wordings: Wordings<Meaning>): Meaning | undefined {
  return wordings.find(([pattern]) => pattern.test(lowerCase(wording)))?.[1];
}

function lowerCase(value: unknown): string {
  return readText(value).toLowerCase();
}
