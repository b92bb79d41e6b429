/*
 * Loads the connections screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/ConnectionsScreen'), 'ConnectionsScreen', {
  title: 'Мои подключения',
  back: '/(tabs)',
});
