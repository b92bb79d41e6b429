/*
 * Loads the membership status on demand, with the profile as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(
  () => import('@/membership/status/MembershipStatusScreen'),
  'MembershipStatusScreen',
  { title: 'Членство', back: '/(tabs)/profile' },
);
