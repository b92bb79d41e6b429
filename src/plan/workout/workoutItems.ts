/*
 * Turns workout data of unknown shape into a flat item list, titled sections and short display
 * texts. The list and the sections both open a block through workoutBlockItems, and a workout
 * without blocks becomes one section that holds the flat list.
 */
import { firstText, readList, readRecord, readText } from '@/lib/read';
import { workoutKindRu } from './workoutKind';

interface WorkoutSection {
  key: string;
  title: string;
  items: unknown[];
}

function workoutBlockItems(block: unknown): unknown[] {
  const { items, exercises } = readRecord(block);
  return readList(Array.isArray(items) ? items : exercises);
}

export function getDayWorkoutItems(day: unknown): unknown[] {
  const { items, blocks, exercises } = readRecord(readRecord(day).workout);
  // An items array wins even when it is empty; blocks and exercises are then left unread.
  if (Array.isArray(items)) return items;
  return readList(blocks).length > 0 ? readList(blocks).flatMap(workoutBlockItems) : readList(exercises);
}

/** One for each block; a workout without blocks is a single section. */
export function workoutSections(day: unknown): WorkoutSection[] {
  const workout = readRecord(readRecord(day).workout);
  const blocks = readList(workout.blocks).map(readRecord);
  if (blocks.length === 0) {
    return [{ key: 'plan', title: workoutKindRu(workout) || 'План', items: getDayWorkoutItems(day) }];
  }
  return blocks.map((block, position) => {
    const title = firstText(block.title, block.name, `Блок ${position + 1}`);
    // The position keeps the keys of two blocks with one title apart: block_0_верх and
    // block_1_верх.
    return { key: `block_${position}_${title.toLowerCase()}`, title, items: workoutBlockItems(block) };
  });
}

export function workoutItemTitle(item: unknown): string {
  const { exercise_name, name, title, target } = readRecord(item);
  return firstText(exercise_name, name, title, target, 'Упражнение');
}

/** "3×8–12 · отдых 90 сек · Лопатки сведены" */
export function workoutItemMeta(item: unknown): string {
  const { sets, reps, rest, rest_sec, restSec, note, hint } = readRecord(item);
  // Finds the first value that reads as text but passes on the raw one, so that restText can still
  // recognise a number: an empty rest with rest_sec 45 gives "45 сек".
  const pause = restText([rest, rest_sec, restSec].find(readText));
  // Without sets the sign is dropped too, so reps of 10 alone give "10".
  const volume = (sets ? `${readText(sets)}×` : '') + (reps ? readText(reps) : '');
  return [volume, pause && `отдых ${pause}`, firstText(note, hint)].filter(Boolean).join(' · ');
}

/** A rest that comes as a bare number is one of seconds. */
export function restText(rest: unknown): string {
  return typeof rest === 'number' ? `${rest} сек` : readText(rest);
}
