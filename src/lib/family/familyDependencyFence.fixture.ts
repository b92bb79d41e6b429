/*
 * Makes a fence for tests in which only the plan and inventory revisions matter and the other
 * counters stay 0.
 */
import type { FamilyDependencyFence } from './familyDependencyFence';

export const fenceOf = (plan: number, inventory = 0): FamilyDependencyFence => ({
  family_plan_revision: plan,
  inventory_revision: inventory,
  member_day_log_revision: 0,
  member_projection_revision: 0,
  global_revision: 0,
});
