/*
 * Loads the membership notices on demand, with the tabs as their back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(
  () => import('@/membership/notices/MembershipNotificationsScreen'),
  'MembershipNotificationsScreen',
  { title: 'Уведомления', back: '/(tabs)' },
);
