import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const ActivityDayScreen = lazyScreen(() => import('@/training/day/ActivityDayScreen'), 'ActivityDayScreen', {
  title: 'Активность',
  back: '/plan',
});

export default function ActivityDayRoute() {
  return <ActivityDayScreen address={useLocalSearchParams()} />;
}
