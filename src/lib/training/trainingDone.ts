import { firstYmd } from '../plan/planDay';
import { readLenientNumber, readRecord, readText } from '../read';

/** An index comes round every week, so a mark that names another date is not this day's. */
export function _isTrainingDoneForDay(trainingState: unknown, dayIndex: unknown, ymd: unknown): boolean {
  const state = readRecord(trainingState);
  const date = firstYmd(ymd);

  if (isMarked(state.completed_days ?? state.completed_day_indices, dayIndex)) {
    const markedDate = firstYmd(readRecord(readRecord(state.completed_meta)[readText(dayIndex)]).ymd);
    return !date || !markedDate || markedDate === date;
  }
  if (!date) return false;
  return (
    firstYmd(state.last_completed_ymd) === date ||
    Boolean(readRecord(state.completed_map ?? state.done_map)[date])
  );
}

function isMarked(completedDays: unknown, dayIndex: unknown): boolean {
  if (!Array.isArray(completedDays)) return Boolean(readRecord(completedDays)[readText(dayIndex)]);
  const index = readLenientNumber(dayIndex);
  return index !== null && completedDays.map(readLenientNumber).includes(index);
}
