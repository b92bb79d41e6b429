/*
 * Loads the menu screen on demand and gives it no back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/MoreScreen'), 'MoreScreen', { title: 'Меню' });
