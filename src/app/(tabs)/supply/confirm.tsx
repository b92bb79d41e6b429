/*
 * Loads the confirmation screen on demand for the enrollment named in the address.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressId } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyConfirmScreen = lazyScreen(
  () => import('@/checkout/payment/SupplyConfirmScreen'),
  'SupplyConfirmScreen',
  { title: 'Подтверждение участия' },
);

export default function SupplyConfirmRoute() {
  const enrollmentId = addressId(useLocalSearchParams().enrollmentId);
  // The key remounts the screen when the enrollment changes, so one's state never shows under
  // another.
  return <SupplyConfirmScreen key={enrollmentId} enrollmentId={enrollmentId} />;
}
