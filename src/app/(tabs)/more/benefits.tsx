/*
 * Loads the benefits screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/benefits/BenefitsScreen'), 'BenefitsScreen', {
  title: 'Бонусы и льготы',
  back: '/(tabs)',
});
