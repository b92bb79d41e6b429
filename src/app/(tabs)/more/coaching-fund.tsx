/*
 * Loads the coaching fund screen on demand and renders it without any values from the address.
 */
import { lazyScreen } from '@/shell/lazyScreen';

const CoachingFundScreen = lazyScreen(
  () => import('@/trainer/fund/CoachingFundScreen'),
  'CoachingFundScreen',
  { title: 'Личный паевой фонд', back: '/(tabs)' },
);

export default function CoachingFundRoute() {
  return <CoachingFundScreen />;
}
