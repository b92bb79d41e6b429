/**
 * Imports the editor's screen on demand, so its module loads with the first call.
 */
export const loadEditor = () => import('./screen/AutoPlanScreen');
