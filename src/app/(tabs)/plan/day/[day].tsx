import { lazyScreen } from '@/shell/lazyScreen';

export { PlanDayScreen as default } from '@/plan/PlanDayScreen';

/** The page that a day had before the plan tab showed its days itself. No member reaches it. */
export const LegacyPlanDayScreenDisabled = lazyScreen(
  () => import('@/dayPanels/former/LegacyPlanDayScreenDisabled'),
  'LegacyPlanDayScreenDisabled',
  { back: '/plan' },
);
