const HOUR = 60;
const MIDNIGHT = 24 * HOUR;

/** "Был" and the like, by an appointment's status. */
export const appointmentStatus = {
  planned: 'Запланировано',
  attended: 'Был',
  missed: 'Не был',
  cancelled: 'Отменено',
} as const;

export type AppointmentStatus = keyof typeof appointmentStatus;

/** Minutes since midnight of "07:05"; "24:00" is the day's end. Null for any other form. */
export function scheduleMinute(text: string): number | null {
  if (text === '24:00') return MIDNIGHT;
  const [, hours, minutes] = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(text) ?? [];
  return hours === undefined ? null : Number(hours) * HOUR + Number(minutes);
}

/** "07:05" */
export const scheduleTime = (minutes: number) =>
  [Math.floor(minutes / HOUR), minutes % HOUR].map((part) => String(part).padStart(2, '0')).join(':');

/** "07.03.2024" */
export const scheduleDate = (day: string) => day.split('-').reverse().join('.');
