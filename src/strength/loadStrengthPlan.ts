/**
 * Defers importing the strength plan screen until this function is called.
 */
export const loadStrengthPlan = () => import('./screen/StrengthPlanScreen');
