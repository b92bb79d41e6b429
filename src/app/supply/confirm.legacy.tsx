/*
 * Turns the enrollmentId route parameter into a usable id and passes it to a payment screen whose
 * module is loaded on demand.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressId } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyConfirmScreen = lazyScreen(
  () => import('@/checkout/payment/legacy/SupplyConfirmScreen'),
  'SupplyConfirmScreen',
  { title: 'Подтверждение участия', back: '/supply' },
);

export default function LegacySupplyConfirmRoute() {
  const enrollmentId = addressId(useLocalSearchParams().enrollmentId);
  // The key remounts the screen when the enrollment changes, so state held for one is not carried
  // to another.
  return <SupplyConfirmScreen key={enrollmentId} enrollmentId={enrollmentId} />;
}
