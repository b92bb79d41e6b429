/*
 * Loads the strength assessment on demand and gives it no back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(
  () => import('@/strength/assessment/StrengthAssessmentScreen'),
  'StrengthAssessmentScreen',
  {
    title: 'Проверка уровня',
  },
);
