/*
 * Opens the 5Post pickup point screen on demand, with the unparsed route parameters as its
 * `address`.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyPickupPointsScreen = lazyScreen(
  () => import('@/checkout/fivepost/SupplyPickupPointsScreen'),
  'SupplyPickupPointsScreen',
  { title: 'Доставка 5Post', back: '/supply' },
);

export default function FivepostPickupPointsRoute() {
  return <SupplyPickupPointsScreen address={useLocalSearchParams()} />;
}
