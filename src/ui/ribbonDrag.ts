import { clamp } from '@/lib/numbers';

/** A finger that has moved less is still tapping. */
export const DRAG_SLOP = 3;
const LEAST_TRAVEL = 120;
const FLICK_SPEED = 0.2;

/** How far open the ribbon is during a drag. Movement and speed count downwards, and it is pulled open upwards. */
export function draggedFraction(startFraction: number, movement: number, panelHeight: number): number {
  return clamp(startFraction - movement / Math.max(LEAST_TRAVEL, panelHeight), 0, 1);
}

export function opensOnRelease(fraction: number, speed: number): boolean {
  return speed < -FLICK_SPEED || (speed <= FLICK_SPEED && fraction >= 0.42);
}

export const opensWhenInterrupted = (fraction: number) => fraction >= 0.5;
