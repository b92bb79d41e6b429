/*
 * Reuses the coaching screen under another title, with its personal flag set.
 */
import { lazyScreen } from '@/shell/lazyScreen';

const CoachingScreen = lazyScreen(() => import('@/trainer/screen/CoachingScreen'), 'CoachingScreen', {
  title: 'Мой режим',
  back: '/(tabs)',
});

export default function MyRegime() {
  return <CoachingScreen personal />;
}
