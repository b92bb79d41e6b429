/*
 * Turns loosely typed amounts into numbers and into positions on a goal rail. Missing or
 * unreadable amounts become zero first, so the geometry never has to deal with NaN.
 */
import { clamp } from '@/lib/numbers';
import { isOverGoal } from './isOverGoal';

export type Metric = number | string | null | undefined;

export const RAIL_START = 4;
export const RAIL_END = 96;

export function finiteNumber(value: Metric): number {
  const number = Number(value ?? 0);
  return Number.isFinite(number) ? number : 0;
}

export function formatMetric(value: Metric): string {
  return String(Math.round(finiteNumber(value)));
}

/** Where things lie on a rail 100 wide. In overflow the marker moves left to make room for the excess. */
export function goalRailGeometry(current: Metric, target: Metric, overflowRisk: boolean) {
  const value = Math.max(0, finiteNumber(current));
  const goal = finiteNumber(target);
  const ratio = goal > 0 ? value / goal : 0;
  const overflow = overflowRisk && isOverGoal(value, goal);
  // How many goals the whole rail stands for. With 120 of 100 at risk it is 1.2, so the marker
  // moves to 4 + 92 / 1.2 = 80.67 and the value reaches 96.
  const goalsOnRail = overflow ? clamp(ratio, 1.16, 1.34) : 1;
  const xOf = (goals: number) => RAIL_START + (RAIL_END - RAIL_START) * Math.min(1, goals / goalsOnRail);
  const markerX = xOf(1);
  const valueX = xOf(ratio);
  return { overflow, markerX, valueX, fillX: overflow ? markerX : valueX, hasDot: valueX > 8 };
}
