/*
 * Loads the quotas screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/QuotasScreen'), 'QuotasScreen', {
  title: 'Мои квоты',
  back: '/(tabs)',
});
