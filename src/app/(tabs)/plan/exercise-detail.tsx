/*
 * Loads the exercise screen on demand and hands it the data value of the address.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const ExerciseDetailScreen = lazyScreen(
  () => import('@/training/exercise/ExerciseDetailScreen'),
  'ExerciseDetailScreen',
  {
    title: 'Упражнение',
    back: '/plan',
  },
);

export default function ExerciseDetailRoute() {
  // addressText comes between because the router may give a list or nothing.
  return <ExerciseDetailScreen data={addressText(useLocalSearchParams().data)} />;
}
