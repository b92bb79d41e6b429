/*
 * Loads the history screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/HistoryScreen'), 'HistoryScreen', {
  title: 'История участия',
  back: '/(tabs)',
});
