/*
 * Passes the whole set of route parameters, unparsed, as `address` to a screen loaded on demand,
 * which has to interpret them itself.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyDeliveryAddressScreen = lazyScreen(
  () => import('@/checkout/address/SupplyDeliveryAddressScreen'),
  'SupplyDeliveryAddressScreen',
  { title: 'Новый адрес доставки', back: '/supply' },
);

export default function DeliveryAddressRoute() {
  return <SupplyDeliveryAddressScreen address={useLocalSearchParams()} />;
}
