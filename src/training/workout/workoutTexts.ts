/*
 * Builds the Russian texts shown about a workout: its kind, subtitle, food advice and guidance on
 * working weights. Small readers fetch one property each under its alternative keys, and the
 * longer texts are put together from them. An empty string stands for a missing value, so `||`
 * chains lead on to the next source and finally to a fixed phrase.
 */
import { formatNumber } from '@/lib/numbers';
import { type JsonRecord, readLenientNumber, readRecord, readRecords } from '@/lib/read';
import { field, joinParts } from './fields';
import { itemReps, itemRir, type WorkoutItem } from './items';

/**
 * Keys are lower case because the lookup lowers the kind first.
 */
const KIND_LABELS = new Map([
  ['strength', 'Силовая'],
  ['cardio', 'Кардио'],
  ['walk', 'Ходьба'],
  ['recovery', 'Восстановление'],
  ['mobility', 'Мобилити'],
  ['rest', 'Отдых'],
]);

export const workoutTitle = (workout: JsonRecord) => field(workout, 'title', 'name');
export const workoutKind = (workout: JsonRecord) => field(workout, 'kind', 'type');
export const workoutIntensity = (workout: JsonRecord) => field(workout, 'intensity', 'load_label');
export const workoutMinutes = (workout: JsonRecord) => field(workout, 'minutes', 'duration_min');

/**
 * Steps of the workout itself win over those of its nested activity. Text that can't be read as a
 * number counts as 0.
 */
export function workoutSteps(workout: JsonRecord): number {
  const steps = field(workout, 'steps', 'target_steps', 'walk_steps', 'walking_steps');
  return readLenientNumber(steps || field(workout.activity, 'steps')) ?? 0;
}

/**
 * A kind without a label falls back to the workout's title, then to a general word.
 */
export const workoutKindRu = (workout: JsonRecord) =>
  KIND_LABELS.get(workoutKind(workout).toLowerCase()) ?? (workoutTitle(workout) || 'Активность');

export function workoutSubtitle(workout: JsonRecord, items: WorkoutItem[]): string {
  const minutes = workoutMinutes(workout) || field(workout, 'duration_minutes');
  const intensity = workoutIntensity(workout) || field(workout, 'difficulty');
  // Missing minutes stay an empty string here, so the unit never appears without a number.
  const line = joinParts(workoutTitle(workout), intensity, minutes && `${minutes} мин`);
  return line || (items.length > 0 ? `${items.length} упражнений` : 'тренировка и восстановление');
}

export const strategyLine = (day: JsonRecord, workout: JsonRecord) =>
  field(workout, 'strategy_note', 'reason', 'description', 'note') ||
  field(day, 'training_strategy_note', 'activity_note');

export function nutritionLine(workout: JsonRecord): string {
  // The order of the checks matters: a title with "силов" gets the strength advice even when the
  // kind is cardio. The title can also mark a walk, but cardio is known by its kind only.
  const [kind, title] = [workoutKind(workout).toLowerCase(), workoutTitle(workout).toLowerCase()];
  if (kind === 'strength' || title.includes('силов'))
    return 'Перед силовой лучше не приходить голодным: держим обычный приём еды заранее, а белок и углеводы распределяем спокойнее вокруг нагрузки.';
  if (kind === 'cardio')
    return 'Питание не режем резко: кардио должно помогать дефициту, а не ломать восстановление.';
  if (kind === 'walk' || title.includes('ходьб'))
    return 'Ходьба поддерживает расход и восстановление. Питание держим по плану без дополнительных резких правок.';
  return 'Питание и активность держим как одну систему: нагрузка не должна конфликтовать с восстановлением и целью недели.';
}

export const hasRirSignal = (workout: JsonRecord, items: WorkoutItem[]) =>
  /rir/i.test(workoutIntensity(workout)) || items.some(itemRir);

export function workingWeightHelpText(workout: JsonRecord, items: WorkoutItem[]): string {
  // Prefers the first item that has both sets and repetitions, so that the quoted plan comes from
  // one exercise. Otherwise the first item serves, and whatever it lacks becomes 3 sets or "8-12";
  // with no items the plan reads "3 x 8-12".
  const reference = items.find((item) => field(item, 'sets') && itemReps(item)) ?? items[0] ?? {};
  const plan = `${field(reference, 'sets') || 3} x ${itemReps(reference) || '8-12'}`;
  const reserve = workoutIntensity(workout) || 'RIR 2-3';
  return `Рабочий вес — это вес, с которым ты попадаешь в план ${plan} и оставляешь запас ${reserve}. Если последние повторы чистые и без отказа — вес подходит. Если все подходы дались слишком легко, в следующий раз можно чуть прибавить. Если получилось вроде 8/6/4 или техника поплыла — вес великоват, лучше снизить или повторить легче.`;
}

/**
 * Skips unreadable, zero and negative entries, so a result is either a positive number or
 * undefined and can be tested by truthiness.
 */
const firstNumber = (values: unknown[]) => values.map(readLenientNumber).find((kg) => kg !== null && kg > 0);

/**
 * Rounds to the nearest half kilogram: 66.3 doubles to 132.6, rounds to 133 and gives 66.5.
 */
const roundedWeight = (kg: number) => formatNumber(Math.round(kg * 2) / 2);

export function strengthWorkWeightLine(strengthFocus: unknown, items: WorkoutItem[]): string {
  const focus = readRecord(strengthFocus);
  // Sources in falling priority: the focus's work sets, its current value, then the items in their
  // order. The first positive number wins, not the largest.
  const planned = (name: string) =>
    firstNumber([
      ...readRecords(focus.work_sets).map((set) => set[name]),
      focus[`current_${name}`],
      ...items.map((item) => field(item, name, `planned_${name}`)),
    ]);

  // A full working weight is preferred to an added one, and both to an estimate from the maximum,
  // which is reached only when neither is planned.
  const work = planned('weight_kg');
  if (work)
    return `Сегодня рабочий ориентир: около ${roundedWeight(work)} кг. Если это рассчитано от силовой цели, держим вес как ориентир, а не как приказ: техника и RIR важнее.`;
  const extra = planned('extra_weight_kg');
  if (extra)
    return `Сегодня ориентир по дополнительному весу: около ${roundedWeight(extra)} кг. Для подтягиваний/брусьев считаем именно добавленный вес, если тело уже является базовой нагрузкой.`;
  // The listed order decides between several maxima; they aren't compared. With 102 kg the advice
  // runs from 66.5 (66.3 rounded) to 76.5.
  const most = firstNumber([
    focus.one_rep_max_kg,
    focus.estimated_1rm_kg,
    focus.max_weight_kg,
    focus.current_1rm_kg,
  ]);
  if (most)
    return `Если текущий максимум около ${roundedWeight(most)} кг, стартуй примерно с ${roundedWeight(0.65 * most)}–${roundedWeight(0.75 * most)} кг: это 65–75% от максимума для чистых рабочих подходов.`;
  return 'Если точного веса ещё нет, подбери рабочий вес по факту: он должен позволить попасть в заданный диапазон повторений и оставить нужный запас.';
}
