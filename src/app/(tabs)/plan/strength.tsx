/*
 * Shows the strength plan through the loader that the tab layout runs ahead.
 */
import { lazyScreen } from '@/shell/lazyScreen';
import { loadStrengthPlan } from '@/strength/loadStrengthPlan';

export default lazyScreen(loadStrengthPlan, 'StrengthPlanScreen');
