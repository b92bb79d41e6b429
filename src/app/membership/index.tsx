/*
 * Loads the membership registration screen on demand, with the profile as its back address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

export default lazyScreen(
  () => import('@/membership/cabinet/MembershipRegistrationScreen'),
  'MembershipRegistrationScreen',
  { title: 'Членство', back: '/(tabs)/profile' },
);
