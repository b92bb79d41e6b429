import { clock, DAY_MS } from './clock';
import { readText } from './read';

declare const brand: unique symbol;

/** A calendar day such as "2025-01-06". It is no moment: it has no time and no zone. Days sort as texts. */
export type LocalDay = string & { readonly [brand]: 'LocalDay' };

// Arithmetic runs in UTC, where every day has 24 hours.
const utcMidnight = (day: string) => Date.parse(`${day}T00:00:00Z`);
const dayAtUtc = (timeMs: number) => new Date(timeMs).toISOString().slice(0, 10) as LocalDay;

export function isLocalDay(value: unknown): value is LocalDay {
  if (typeof value !== 'string' || !/^\d{4}-\d{2}-\d{2}$/.test(value)) return false;
  const timeMs = utcMidnight(value);
  return Number.isFinite(timeMs) && dayAtUtc(timeMs) === value;
}

/** The day that the value's first ten characters name, if the calendar has it. */
export function readLocalDay(value: unknown): LocalDay | null {
  const text = readText(value).slice(0, 10);
  return isLocalDay(text) ? text : null;
}

/** The day that the device's calendar shows at that moment. */
export function localDayAt(timeMs: number): LocalDay {
  const moment = new Date(timeMs);
  return dayAtUtc(Date.UTC(moment.getFullYear(), moment.getMonth(), moment.getDate()));
}

export function localToday(): LocalDay {
  return localDayAt(clock.now());
}

export function addDays(day: LocalDay, count: number): LocalDay {
  return dayAtUtc(utcMidnight(day) + count * DAY_MS);
}

/** Negative when `to` is the earlier day. */
export function daysBetween(from: LocalDay, to: LocalDay): number {
  return (utcMidnight(to) - utcMidnight(from)) / DAY_MS;
}

/** By their index. */
export const WEEKDAYS = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс'];

/** 0 for Monday to 6 for Sunday. */
export function weekdayIndex(day: LocalDay): number {
  return (new Date(utcMidnight(day)).getUTCDay() + 6) % 7;
}

/** "06.01.2025" */
export function formatDay(day: LocalDay): string {
  return day.split('-').reverse().join('.');
}

const MONTHS = 'января февраля марта апреля мая июня июля августа сентября октября ноября декабря'.split(' ');

/** "5 марта" */
export function formatDayAndMonth(day: LocalDay): string {
  return `${Number(day.slice(8))} ${MONTHS[Number(day.slice(5, 7)) - 1]}`;
}
