/*
 * Reduces the `status` route parameter to text and gives it to the lazily loaded result screen,
 * which is registered without title or back options.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyPaymentResultScreen = lazyScreen(
  () => import('@/checkout/payment/SupplyPaymentResultScreen'),
  'SupplyPaymentResultScreen',
);

export default function SupplyPaymentResultRoute() {
  return <SupplyPaymentResultScreen status={addressText(useLocalSearchParams().status)} />;
}
