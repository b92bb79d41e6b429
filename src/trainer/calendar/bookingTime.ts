import { scheduleMinute } from '@/coaching/clients/scheduleFormats';

const MIDNIGHT = 1440;
const [SHORTEST, LONGEST] = [15, 360];

/** A time of day as it is being typed on a number pad, which may lack the colon: "1300" and "9." become "13:00" and "09:". */
export const typedTime = (text: string) =>
  text
    .replace(/[.,]/, ':')
    .replace(/^(\d):$/, '0$1:')
    .replace(/^(\d\d)(\d{1,2})$/, '$1:$2');

/** Null unless it ends on the day on which it starts. */
export function fitTime({ start, minutes }: { start: string; minutes: string }) {
  const start_minute = scheduleMinute(start);
  const duration_minutes = Number(minutes);
  const isFit =
    start_minute !== null &&
    start_minute < MIDNIGHT &&
    Number.isInteger(duration_minutes) &&
    duration_minutes >= SHORTEST &&
    duration_minutes <= LONGEST &&
    start_minute + duration_minutes <= MIDNIGHT;
  return isFit ? { start_minute, duration_minutes } : null;
}
