import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const ShoppingWeekScreen = lazyScreen(
  () => import('@/shopping/screen/ShoppingWeekScreen'),
  'ShoppingWeekScreen',
  {
    title: 'Недельная закупка',
    back: '/plan',
  },
);

export default function ShoppingWeekRoute() {
  return <ShoppingWeekScreen route={useLocalSearchParams()} />;
}
