import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const FoodLibraryScreen = lazyScreen(
  () => import('@/kitchen/library/FoodLibraryScreen'),
  'FoodLibraryScreen',
  { title: 'Моя кухня', back: '/plan' },
);

export default function FoodLibraryRoute() {
  return <FoodLibraryScreen route={useLocalSearchParams()} />;
}
