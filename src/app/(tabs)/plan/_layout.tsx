export { PlanLayout as default } from '@/plan/PlanLayout';

/**
 * A plan screen opened by a link has the index behind it.
 */
export const unstable_settings = { anchor: 'index' };
