/*
 * Loads the support screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/SupportScreen'), 'SupportScreen', {
  title: 'Поддержка',
  back: '/(tabs)',
});
