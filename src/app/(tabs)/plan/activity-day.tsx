/*
 * Shows a day's activity from the whole address; the plan page loads the same code ahead through
 * the shared loader.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';
import { loadActivityDay } from '@/training/loadActivityDay';

const ActivityDayScreen = lazyScreen(loadActivityDay, 'ActivityDayScreen', {
  title: 'Активность',
  back: '/plan',
});

export default function ActivityDayRoute() {
  return <ActivityDayScreen address={useLocalSearchParams()} />;
}
