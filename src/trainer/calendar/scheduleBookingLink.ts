import type { CoachingWorkout } from '@/coaching/clients/records/coachingWorkout';
import type { ScheduleAppointment } from '@/coaching/clients/records/schedule';
import { scheduleDate, scheduleTime } from '@/coaching/clients/scheduleFormats';

export const WORKOUT_CHANGED = 'Тренировка изменилась. Закройте панель и обновите день.';

interface BookingLink {
  /** The one that a save changes; null for a new one. */
  appointment: ScheduleAppointment | null;
  /** Why nothing can be saved. */
  error: string;
  hint: string;
}

/** A workout is booked once only: where it already has an appointment, a new booking moves that one. */
export function scheduleBookingLink(
  moved: ScheduleAppointment | null,
  ofDay: ScheduleAppointment[],
  workout: Pick<CoachingWorkout, 'workout_id' | 'revision'> | null,
  wardId: string,
): BookingLink {
  const matches = ofDay.filter(
    ({ workout_id, ward_id, status }) =>
      workout && workout_id === workout.workout_id && ward_id === wardId && status !== 'cancelled',
  );
  const appointment = moved ?? matches[0] ?? null;

  function findError() {
    if (!moved && matches.length > 1) {
      return 'Найдено несколько записей. Обновите календарь и откройте нужную запись.';
    }
    if (!appointment) return '';
    if (appointment.status !== 'planned') {
      return 'Посещение уже отмечено. Откройте существующую запись в календаре.';
    }
    const isOutdated = appointment.workout_id && workout?.revision !== appointment.workout_revision;
    return isOutdated ? WORKOUT_CHANGED : '';
  }

  const hint =
    !moved && appointment
      ? `Уже в календаре: ${scheduleDate(appointment.day)}, ${scheduleTime(appointment.start_minute)}. Сохраним новое время в этой записи; история останется.`
      : '';
  return { appointment, error: findError(), hint };
}
