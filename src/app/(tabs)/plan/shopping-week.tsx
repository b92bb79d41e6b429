/*
 * Shows the week's shopping with the whole address as its route; the plan page loads the same code
 * ahead.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';
import { loadShoppingWeek } from '@/shopping/loadShoppingWeek';

const ShoppingWeekScreen = lazyScreen(loadShoppingWeek, 'ShoppingWeekScreen', {
  title: 'Недельная закупка',
  back: '/plan',
});

export default function ShoppingWeekRoute() {
  return <ShoppingWeekScreen route={useLocalSearchParams()} />;
}
