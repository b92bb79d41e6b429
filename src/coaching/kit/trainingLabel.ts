const LABELS = new Map([
  ['completed', 'Тренировался'],
  ['skipped', 'Пропустил'],
  ['partial', 'Выполнена частично'],
  ['planned', 'Тренировка запланирована'],
  ['none', 'День без тренировки'],
]);

/** What a trainer reads of a ward's training on one day. */
export const trainingLabel = (status: string | null | undefined) =>
  LABELS.get(status ?? '') ?? 'Нет доступа к тренировкам';
