import { readRecord, readText, type JsonRecord } from '../read';

/**
 * A week's plan as the service sent it. It is shared, never copied or changed: the store tells "the same plan"
 * by identity. Nothing vouches for its fields, so each reader reads the ones it needs.
 */
export type PlanPayload = JsonRecord;

/** The first day of the plan's week, or empty. */
export function planWeekKey(plan: PlanPayload): string {
  return readText(plan.week_key || plan.week_start_ymd || plan.plan_start_ymd || '');
}

/** The member that the plan says it was made for, or empty. */
export function planOwnerId(plan: PlanPayload): string {
  return readText(plan.user_id || readRecord(plan.profile).user_id);
}
