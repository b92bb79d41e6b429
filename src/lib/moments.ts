import { formatDay, localDayAt } from './localDay';

/** A moment as the phone's own calendar and clock show it: "05.03.2026", "09:05" and "09:05:30". */
export function readMoment(moment: string) {
  const timeMs = Date.parse(moment);
  if (Number.isNaN(timeMs)) return null;
  const exactTime = new Date(timeMs).toTimeString().slice(0, 8);
  return { day: formatDay(localDayAt(timeMs)), time: exactTime.slice(0, 5), exactTime };
}
