/*
 * Loads the meal screen on demand and leaves it to read what it needs from the whole address.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const MealDetailScreen = lazyScreen(() => import('@/meals/meal/MealDetailScreen'), 'MealDetailScreen', {
  title: 'Разбор приёма пищи',
  back: '/plan',
});

export default function MealDetailRoute() {
  return <MealDetailScreen route={useLocalSearchParams()} />;
}
