/*
 * Turns an appointment into what is displayed: its status picks a tone, planned and cancelled
 * sharing one, and its end is worked out from start and duration.
 */
import type { ScheduleAppointment } from '@/coaching/clients/records/schedule';
import { type AppointmentStatus, scheduleTime } from '@/coaching/clients/scheduleFormats';
import type { Tone } from '@/ui/theme';

export const statusTones: Record<AppointmentStatus, Tone> = {
  planned: 'accent',
  attended: 'success',
  missed: 'danger',
  cancelled: 'accent',
};

/** Start and end: "09:00", "10:00". */
export const timesOf = ({ start_minute: start, duration_minutes: minutes }: ScheduleAppointment) =>
  [start, start + minutes].map(scheduleTime);
