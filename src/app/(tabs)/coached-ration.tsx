/*
 * Opens the coached ration for the address's ymd, passed on as the router gives it.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const CoachedRationScreen = lazyScreen(
  () => import('@/coaching/food/CoachedRationScreen'),
  'CoachedRationScreen',
  { back: '/plan' },
);

export default function CoachedRationRoute() {
  return <CoachedRationScreen ymd={useLocalSearchParams().ymd} />;
}
