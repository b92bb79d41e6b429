import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const NutritionDayScreen = lazyScreen(() => import('@/meals/day/NutritionDayScreen'), 'NutritionDayScreen', {
  title: 'Разбор дня',
});

export default function NutritionDayRoute() {
  return <NutritionDayScreen route={useLocalSearchParams()} />;
}
