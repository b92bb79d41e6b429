/*
 * Loads the plain profile screen on demand, without title or back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/progress/plain/ProfileScreen'), 'ProfileScreen');
