/*
 * Loads the documents screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/DocumentsScreen'), 'DocumentsScreen', {
  title: 'Принятие целевых программ',
  back: '/(tabs)',
});
