const MESSAGES = new Map([
  [
    'coaching_schedule_outside_hours',
    'Запись выходит за рабочие часы. Выберите другое время или измените часы дня.',
  ],
  ['coaching_schedule_past', 'Нельзя записать занятие на прошедшее время.'],
  ['coaching_schedule_ward_overlap', 'У этого подопечного уже есть запись на пересекающееся время.'],
  ['coaching_schedule_workout_reported', 'По тренировке уже записан результат. Переносить её нельзя.'],
  ['coaching_schedule_attendance_locked', 'Сначала проверьте отметку посещения: запись уже завершена.'],
  ['coaching_schedule_hours_has_bookings', 'В этих часах есть записи. Сначала перенесите или отмените их.'],
  ['coaching_schedule_workout_already_booked', 'Эта тренировка уже связана с другой записью.'],
  ['coaching_schedule_attendance_future', 'Посещение можно отметить после начала занятия.'],
]);

/** A refused request of the schedule, worded by the service's code. */
export class ScheduleError extends Error {
  constructor(
    readonly status: number,
    /** Empty when the service named none. */
    readonly code: string,
  ) {
    super(MESSAGES.get(code) ?? 'Запись изменилась. Закройте панель и обновите день.');
  }
}
