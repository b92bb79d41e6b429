import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/strength/screen/StrengthPlanScreen'), 'StrengthPlanScreen');
