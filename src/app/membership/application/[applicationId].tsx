/*
 * Loads the text of one membership application on demand, with the status page as its back
 * address.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressId } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const TextScreen = lazyScreen(
  () => import('@/membership/status/MembershipApplicationTextScreen'),
  'MembershipApplicationTextScreen',
  { title: 'Текст заявления', back: '/membership/status' },
);

export default function MembershipApplicationTextRoute() {
  // The file's name in brackets defines the parameter, so the two must match.
  return <TextScreen applicationId={addressId(useLocalSearchParams().applicationId)} />;
}
