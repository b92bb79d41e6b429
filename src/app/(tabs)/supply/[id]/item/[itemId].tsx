/*
 * Loads the supply item screen on demand and leaves it to read the whole address.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyItemScreen = lazyScreen(
  () => import('@/supply/item/screen/SupplyItemScreen'),
  'SupplyItemScreen',
);

export default function SupplyItemRoute() {
  return <SupplyItemScreen address={useLocalSearchParams()} />;
}
