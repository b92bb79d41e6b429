export { PlanDayScreen as default } from '@/plan/PlanDayScreen';
