/*
 * Reads a day's workout as one flat list of items and tells whether the day has training planned.
 * Blocks are converted to the shape of plain items, so callers handle one form.
 */
import { firstText, type JsonRecord, readRecord, readRecords } from '@/lib/read';

const NO_TRAINING = /rest|recovery|walk|отдых|восстанов|ходьб/;

/** The workout's items, or those of its blocks put into the same form. */
export function workoutItemsFromDay(day: unknown): JsonRecord[] {
  const { items, blocks } = readRecord(readRecord(day).workout);
  // Even an empty items array wins, and the blocks are then not read.
  if (Array.isArray(items)) return readRecords(items);
  return readRecords(blocks)
    .flatMap((block) => readRecords(block.items))
    .map(({ name, target, sets, reps, restSec }) => ({
      type: sets || reps || restSec ? 'exercise' : 'task',
      name,
      target,
      sets,
      reps,
      rest: restSec ? `${restSec}с` : undefined,
    }));
}

export function todayHasPlannedTraining(day: unknown): boolean {
  const { kind, type, title, name } = readRecord(readRecord(day).workout);
  const wording = `${firstText(kind, type)} ${firstText(title, name)}`.trim().toLowerCase();
  // Rest wording rules training out whatever the items are; a workout without wording counts only
  // if it has items.
  return !NO_TRAINING.test(wording) && (wording !== '' || workoutItemsFromDay(day).length > 0);
}
