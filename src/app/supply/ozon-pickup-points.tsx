/*
 * Hands the raw route parameters to the Ozon pickup point screen as `address`, without checking
 * them, and loads that screen on demand.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const OzonPickupPointsNativeScreen = lazyScreen(
  () => import('@/checkout/ozon/OzonPickupPointsNativeScreen'),
  'OzonPickupPointsNativeScreen',
  { title: 'Пункты выдачи Ozon', back: '/supply' },
);

export default function OzonPickupPointsRoute() {
  return <OzonPickupPointsNativeScreen address={useLocalSearchParams()} />;
}
