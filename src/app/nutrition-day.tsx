/*
 * Shows a day's nutrition with the whole address as its route; the tab layout loads the same code
 * ahead.
 */
import { useLocalSearchParams } from 'expo-router';
import { loadNutritionDay } from '@/meals/loadNutritionDay';
import { lazyScreen } from '@/shell/lazyScreen';

const NutritionDayScreen = lazyScreen(loadNutritionDay, 'NutritionDayScreen', {
  title: 'Разбор дня',
  back: '/plan',
});

export default function NutritionDayRoute() {
  return <NutritionDayScreen route={useLocalSearchParams()} />;
}
