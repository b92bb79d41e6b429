import type { Macros } from '@/lib/nutrition/per100';

/** What the coaching area hands to the ration builder, which then keeps the member's own diary. */
export interface CoachedRationContext {
  /** The coached member, who is the one signed in. */
  owner: string;
  day: string;
  /** The coach's, if any are assigned. */
  targets?: Macros | null;
  /** The day's intake as the coaching area last saw it. */
  actual?: Macros | null;
  /** A line about the assignment of the targets. */
  message: string;
  /** False while the coaching area is checking, or has failed. */
  active: boolean;
}
