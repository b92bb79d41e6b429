/*
 * Shows the food library with the whole address as its route; the plan page loads the same code
 * ahead.
 */
import { useLocalSearchParams } from 'expo-router';
import { loadFoodLibrary } from '@/kitchen/loadFoodLibrary';
import { lazyScreen } from '@/shell/lazyScreen';

const FoodLibraryScreen = lazyScreen(loadFoodLibrary, 'FoodLibraryScreen', {
  title: 'Моя кухня',
  back: '/plan',
});

export default function FoodLibraryRoute() {
  return <FoodLibraryScreen route={useLocalSearchParams()} />;
}
