/** Water drunk on each local day. It stays on the phone and belongs to the day, not to an account. */
import { keyValueStore } from '@/platform/keyValueStore';
import { createSignal } from '@/platform/signal';
import { clamp } from '../numbers';
import { readLenientNumber, readPath, readRecord, readText } from '../read';

const WATER_KEY_PREFIX = 'velmo_water_ml_by_ymd:';

const MAX_DAY_ML = 8000;
const TARGET = { mlPerKg: 24, withoutWeightMl: 2000, minMl: 1600, maxMl: 3000, stepMl: 50 };

const changes = createSignal<{ day: string; ml: number }>();
/** For a screen that keeps a day's water while another one may change it. */
export const onWaterStored = changes.listen;

const dayOf = (date: string) => date.slice(0, 10);

export const storableWaterMl = (ml: number) => clamp(Math.round(ml || 0), 0, MAX_DAY_ML);

export async function getWaterMlForDay(date: string): Promise<number> {
  if (!date) return 0;
  const stored = Number(await keyValueStore.get(WATER_KEY_PREFIX + dayOf(date)));
  return Number.isFinite(stored) && stored > 0 ? Math.round(stored) : 0;
}

/** Gives what was stored. Fails when the disk does. */
export async function setWaterMlForDay(date: string, ml: number): Promise<number> {
  if (!date) return 0;
  const total = storableWaterMl(ml);
  await keyValueStore.set(WATER_KEY_PREFIX + dayOf(date), String(total));
  changes.emit({ day: dayOf(date), ml: total });
  return total;
}

/** A read and then a write: keep one change of a day in flight, or one of them may be lost. */
export async function addWaterMlForDay(date: string, deltaMl: number): Promise<number> {
  return setWaterMlForDay(date, (await getWaterMlForDay(date)) + deltaMl);
}

/** Takes a profile of either form, sectioned or flat, and the plan day's workout. */
export function calcWaterTargetMl(profile: unknown, workout?: unknown): number {
  const weightKg = readLenientNumber(readPath(profile, 'basic.weight') ?? readPath(profile, 'weight')) ?? 0;
  const baseMl = weightKg > 0 ? weightKg * TARGET.mlPerKg : TARGET.withoutWeightMl;
  const targetMl = clamp(baseMl + goalExtraMl(profile) + workoutExtraMl(workout), TARGET.minMl, TARGET.maxMl);
  return Math.round(targetMl / TARGET.stepMl) * TARGET.stepMl;
}

function goalExtraMl(profile: unknown): number {
  const goal = readText(readPath(profile, 'goal.goal') ?? readPath(profile, 'goal')).toLowerCase();
  if (/cut|суш|пох/.test(goal)) return 100;
  return /gain|mass|набор/.test(goal) ? 150 : 0;
}

function workoutExtraMl(workout: unknown): number {
  const { kind, style, minutes, is_light } = readRecord(workout);
  const durationMin = readLenientNumber(minutes) ?? 0;
  switch (readText(kind).toLowerCase()) {
    case 'strength':
      return strengthExtraMl(durationMin, readText(style).toLowerCase(), Boolean(is_light));
    case 'cardio':
      return durationMin >= 40 ? 300 : 200;
    case 'recovery':
      return 50;
    default:
      return 0;
  }
}

function strengthExtraMl(durationMin: number, style: string, isLight: boolean): number {
  const forDuration = durationMin >= 60 ? 300 : durationMin >= 35 ? 200 : 150;
  return forDuration + (style === 'heavy' ? 100 : 0) - (style === 'light' || isLight ? 50 : 0);
}
