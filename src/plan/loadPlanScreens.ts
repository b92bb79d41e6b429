/**
 * Defers loading the module with the plan screens until called.
 */
export const loadPlanScreens = () => import('./planScreens');
