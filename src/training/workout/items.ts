/*
 * Flattens a workout into one list of items and derives from each what the screens and results
 * need: its kind, title, number of planned sets, keys and prescription text. Plans name the same
 * thing in several ways, so values are mostly read through field with a fixed order of names.
 * collectWorkoutItems comes first, because it fixes each item's index and notes the section that
 * the warm-up and cool-down checks look at. The functions work on the items alone and keep no
 * state.
 */
import { clamp } from '@/lib/numbers';
import { plural } from '@/lib/plural';
import { isRecord, type JsonRecord, readLenientNumber, readList, readRecord } from '@/lib/read';
import { field, joinParts } from './fields';
import { DEFAULT_REST_SECONDS, formatRest, itemRestSeconds, itemRestText } from './rest';

/** An entry of a workout as the plan has it; the service gets it back untouched when it is swapped. */
export type WorkoutItem = JsonRecord;

/**
 * The order decides the indexes. With two entries in 'exercises' and one in 'warmup', the warm-up
 * is number 2, so reordering these names would detach stored results and marks from their items.
 */
const ITEM_LISTS = ['items', 'exercises', 'main', 'warmup', 'accessories', 'cooldown'];
const MAX_PLANNED_SETS = 12;
/**
 * The first that is set becomes the title, so an id is shown only when there is no name at all.
 */
export const TITLE_FIELDS = ['name', 'title', 'exercise_name', 'exercise_title', 'movement', 'id'];

/** An item's place in this list is its index everywhere: in results and for the service. */
export function collectWorkoutItems(workout: JsonRecord): WorkoutItem[] {
  const listed = ITEM_LISTS.flatMap((name) => itemsOf(workout[name], name));
  const inBlocks = readList(workout.blocks).flatMap((block) => {
    const { items, exercises } = readRecord(block);
    return itemsOf(
      items || exercises,
      field(block, 'type', 'kind', 'role', 'title').toLowerCase() || 'block',
    );
  });
  return [...listed, ...inBlocks];
}

/**
 * Empty entries go before the items are numbered. A record is copied, so the plan stays as it was,
 * and a section it already carries is kept. An entry that is plain text gets only a name, so its
 * title alone can mark it as a warm-up or cool-down.
 */
function itemsOf(list: unknown, section: string): WorkoutItem[] {
  return readList(list)
    .filter(Boolean)
    .map((entry) =>
      isRecord(entry)
        ? { ...entry, __activity_section: field(entry, '__activity_section') || section }
        : { name: entry },
    );
}

export const itemExerciseId = (item: WorkoutItem) => field(item, 'exercise_id', 'id');
export const itemReps = (item: WorkoutItem) => field(item, 'reps', 'rep_range');
export const itemRir = (item: WorkoutItem) => field(item, 'rir', 'target_rir');
export const itemReplacementPatchId = (item: WorkoutItem) => field(item, 'training_plan_patch_id');
export const itemReplacedFromText = (item: WorkoutItem) =>
  field(item, 'replaced_from_name', 'replaced_from_exercise_id');

/**
 * Never empty, so keys and comparisons built on a title have some text to work with.
 */
export const exerciseTitle = (item: WorkoutItem) => field(item, ...TITLE_FIELDS) || 'Упражнение';

export function itemTitle(item: WorkoutItem): string {
  // Recognised by its id, whatever name the plan gives it.
  if (itemExerciseId(item).toLowerCase() === 'bird_dog') return 'Бёрд-дог — противоположная рука и нога';
  return exerciseTitle(item);
}

const lowered = (item: WorkoutItem, ...names: string[]) => field(item, ...names).toLowerCase();

/**
 * One of the three signs is enough: the section, the role or the title. Of the role fields only
 * the first that is set is compared, so a type of 'exercise' hides a role of 'warmup'.
 */
const belongsTo = (section: string, roles: string[], title: RegExp) => (item: WorkoutItem) =>
  lowered(item, '__activity_section') === section ||
  roles.includes(lowered(item, 'type', 'kind', 'role', 'exercise_role', 'block_type')) ||
  title.test(itemTitle(item).toLowerCase());

/**
 * The Russian stem is anchored by a space or the start of the text, because \b in JavaScript does
 * not recognise Cyrillic letters. The pattern covers 'warmup', 'warm-up' and 'warm up'.
 */
const isWarmupTrainingItem = belongsTo(
  'warmup',
  ['warmup', 'warm_up', 'movement_prep', 'mobility_prep'],
  /(^|\s)разминк|warm[ -]?up|суставн.*разгон/,
);

export const isCooldownTrainingItem = belongsTo(
  'cooldown',
  ['cooldown', 'cool_down', 'recovery_cooldown'],
  /(^|\s)заминк|cool[ -]?down/,
);

export const isPreparationTrainingItem = (item: WorkoutItem) =>
  isWarmupTrainingItem(item) || isCooldownTrainingItem(item);

/** Empty for what is no exercise. */
export const replaceableExerciseId = (item: WorkoutItem) =>
  ['', 'exercise'].includes(lowered(item, 'type')) ? itemExerciseId(item) : '';

/** Only such an item has sets to record and can be swapped. */
export const isReplaceableTrainingExercise = (item: WorkoutItem) =>
  !isPreparationTrainingItem(item) && replaceableExerciseId(item) !== '';

const PLANK_IDS = ['plank', 'front_plank', 'forearm_plank'];
/**
 * Compared as whole titles, not as parts of one: 'боковая планка' is not in the list and is
 * counted in repetitions unless another field says it is timed.
 */
const PLANK_TITLES = [
  'планка',
  'планка на предплечьях',
  'фронтальная планка',
  'front plank',
  'forearm plank',
];

/**
 * Decides which measure a set has: drafts and results of such an item carry seconds, and no
 * repetitions or weight.
 */
export const isDurationPlank = (item: WorkoutItem) =>
  lowered(item, 'measurement_type') === 'duration_seconds' ||
  lowered(item, 'load_semantics') === 'bodyweight_duration' ||
  PLANK_IDS.includes(itemExerciseId(item).toLowerCase()) ||
  PLANK_TITLES.includes(itemTitle(item).toLowerCase());

export function plannedSetCount(item: WorkoutItem): number {
  const sets = readLenientNumber(field(item, 'sets', 'planned_sets')) ?? 0;
  // Used when no positive number of sets is given: a target of '4 x 8' means 4 sets. The
  // multiplication sign may be a Latin x, a Cyrillic х or ×. Without a match the count is 1.
  const inTarget = Number(/(\d+)\s*[xх×]/.exec(lowered(item, 'target'))?.[1] ?? 1);
  // Stays between 1 and 12, so there is at least one set to fill in, and 20 planned sets count as
  // 12.
  return clamp(sets > 0 ? Math.round(sets) : inTarget, 1, MAX_PLANNED_SETS);
}

/** Sets are kept by it. Not the place, which a rebuilt plan changes, but the turn among exercises of the same name. */
export function exerciseSetKey(item: WorkoutItem, itemsBefore: WorkoutItem[]): string {
  const nameOf = (other: WorkoutItem) => itemExerciseId(other) || itemTitle(other);
  const name = nameOf(item);
  // The second squat of a workout gets '1:squat', and keeps it when a different exercise is put in
  // front. itemsBefore must hold exactly the items that precede this one.
  return `${itemsBefore.filter((other) => nameOf(other) === name).length}:${name}`;
}

/**
 * With an instance id the mark follows the item when it moves. Without one the index is part of
 * the key, which separates two items of the same title but ties the mark to the place.
 */
export function warmupCompletionExerciseKey(item: WorkoutItem, index: number): string {
  const instanceId = field(item, 'exercise_instance_id');
  return instanceId
    ? `instance:${instanceId}`
    : `item:${index}:${itemExerciseId(item) || itemTitle(item).toLowerCase()}`;
}

export function itemMeta(item: WorkoutItem): string {
  // Other exercises show the plan's own texts, while a plank's line is built from its counted
  // sets, hold time and rest.
  if (!isDurationPlank(item)) return prescriptionLine(item, '—');
  const sets = plannedSetCount(item);
  return joinParts(
    `${sets} ${plural(sets, 'подход', 'подхода', 'подходов')}`,
    `удержание ${plankDurationLabel(item)}`,
    'собственный вес',
    formatRest(String(itemRestSeconds(item) ?? DEFAULT_REST_SECONDS)),
  );
}

/** "3 x 8-10 · RIR 2 · 90 сек отдых", with `missing` where only one of sets and repetitions is known. */
export function prescriptionLine(item: WorkoutItem, missing: string): string {
  const [sets, reps, rir] = [field(item, 'sets'), itemReps(item), itemRir(item)];
  const minutes = field(item, 'minutes', 'duration_min');
  // With sets '3', no repetitions and '—' as the filler this gives '3 x —'; with neither, the part
  // is left out entirely.
  return joinParts(
    (sets || reps) && `${sets || missing} x ${reps || missing}`,
    rir && `RIR ${rir}`,
    formatRest(itemRestText(item)),
    minutes && `${minutes} мин`,
  );
}

function plankDurationLabel(item: WorkoutItem): string {
  const least = Math.round(readLenientNumber(item.duration_seconds_min) ?? 0);
  const most = Math.round(readLenientNumber(item.duration_seconds_max) ?? 0);
  // Both bounds are needed; with only one, the plan's text or the default range is shown. Bounds
  // of 30 and 45 give '30–45 сек', and 30 twice gives '30 сек'.
  if (least <= 0 || most <= 0) return field(item, 'reps', 'rep_range', 'target') || '30–60 сек';
  return least === most ? `${least} сек` : `${least}–${most} сек`;
}
