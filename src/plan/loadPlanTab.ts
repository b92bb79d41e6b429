/**
 * Defers loading the module with the plan tab until called.
 */
export const loadPlanTab = () => import('./screen/PlanTab');
