/*
 * Loads the delivery screen on demand, with the tabs as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(() => import('@/memberPages/delivery/DeliveryScreen'), 'DeliveryScreen', {
  title: 'Доставка',
  back: '/(tabs)',
});
