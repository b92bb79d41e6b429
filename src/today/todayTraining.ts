import { firstYmd } from '@/lib/planDay';
import { firstText, isRecord, type JsonRecord, readList, readRecord, readRecords } from '@/lib/read';

const NO_TRAINING = /rest|recovery|walk|отдых|восстанов|ходьб/;

/** The workout's items, or those of its blocks put into the same form. */
export function workoutItemsFromDay(day: unknown): JsonRecord[] {
  const { items, blocks } = readRecord(readRecord(day).workout);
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
  return !NO_TRAINING.test(wording) && (wording !== '' || workoutItemsFromDay(day).length > 0);
}

export function todayIsTrainingDoneForDay(trainingState: unknown, dayIndex: number, ymd: unknown): boolean {
  const state = readRecord(trainingState);
  const date = firstYmd(ymd);

  const completed = state.completed_days ?? state.completed_day_indices;
  if (isRecord(completed) ? completed[dayIndex] : readList(completed).map(Number).includes(dayIndex)) {
    // The index comes round every week; the date tells whether the mark is this week's.
    const markedOn = firstYmd(readRecord(readRecord(state.completed_meta)[dayIndex]).ymd);
    return !date || !markedOn || markedOn === date;
  }
  if (!date) return false;
  return (
    firstYmd(state.last_completed_ymd) === date ||
    Boolean(readRecord(state.completed_map ?? state.done_map)[date])
  );
}
