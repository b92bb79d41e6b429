/*
 * Loads the body measurements screen on demand, with the profile as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/progress/body/BodyInputScreen'), 'BodyInputScreen', {
  title: 'Замеры тела',
  back: '/profile',
});
