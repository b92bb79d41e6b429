/*
 * Loads the trainer directory on demand and tells it which inbox or inquiry the address asks for.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';

const TrainerDirectoryScreen = lazyScreen(
  () => import('@/trainer/directory/TrainerDirectoryScreen'),
  'TrainerDirectoryScreen',
  { title: 'Рейтинг тренеров', back: '/(tabs)' },
);

export default function TrainerDirectoryRoute() {
  // Either may be undefined, or a list if the address repeats it.
  const { inbox, inquiry } = useLocalSearchParams();
  return <TrainerDirectoryScreen inbox={inbox} inquiry={inquiry} />;
}
