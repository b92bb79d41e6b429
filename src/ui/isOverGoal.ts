import { vmPremiumTheme } from './vmPremiumTheme';

/** The one threshold of every goal display: up to and including 110 % is still within the goal. */
export function isOverGoal(value: number, goal: number): boolean {
  return goal > 0 && value > goal * vmPremiumTheme.thresholds.metricOverflowRatio;
}
