/*
 * Loads the research screen on demand; its back address is the coaching page, not the tabs.
 */
import { lazyScreen } from '@/shell/lazyScreen';

const CoachingFinanceScreen = lazyScreen(
  () => import('@/trainer/research/CoachingFinanceScreen'),
  'CoachingFinanceScreen',
  { title: 'Исследования', back: '/(tabs)/more/coaching' },
);

export default function ResearchRoute() {
  return <CoachingFinanceScreen />;
}
