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

/** Whether the device's calendar still shows the day of that moment. */
export const isOfThisDay = (timeMs: number): boolean => localDayAt(timeMs) === localDayAt(clock.now());

/** The service's date when it last named one, and what the phone's calendar showed then. */
let heard: { serviceDay: LocalDay; phoneDay: LocalDay } | undefined;

/** For an answer that has just come. */
export function hearServiceDay(value: unknown) {
  const serviceDay = readLocalDay(value);
  if (serviceDay) heard = { serviceDay, phoneDay: localDayAt(clock.now()) };
}

/** For a stored answer that came at that moment of the phone's clock. */
export function recallServiceDay(value: unknown, heardAtMs: number) {
  const serviceDay = readLocalDay(value);
  if (serviceDay) heard ??= { serviceDay, phoneDay: localDayAt(heardAtMs) };
}

/**
 * What day it is, for every screen that isn't given one: the phone's date. Time zones make it differ from the
 * service's by a day at most. A phone that is further off has a wrong clock, and counts on from the service's date
 * until its own comes nearer to that than to what it showed before: then the clock has been put right.
 */
export function localToday(): LocalDay {
  const phoneDay = localDayAt(clock.now());
  if (!heard) return phoneDay;
  const daysOff = daysBetween(heard.phoneDay, heard.serviceDay);
  const distanceTo = (day: LocalDay) => Math.abs(daysBetween(day, phoneDay));
  const isWrong = Math.abs(daysOff) > 1 && distanceTo(heard.phoneDay) < distanceTo(heard.serviceDay);
  return isWrong ? addDays(phoneDay, daysOff) : phoneDay;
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
