/*
 * Shows the coaching screen without its personal flag, which the my-regime route sets.
 */
import { lazyScreen } from '@/shell/lazyScreen';

const CoachingScreen = lazyScreen(() => import('@/trainer/screen/CoachingScreen'), 'CoachingScreen', {
  title: 'Тренерская',
  back: '/(tabs)',
});

export default function CoachingRoute() {
  return <CoachingScreen />;
}
