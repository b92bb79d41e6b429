/*
 * Loads the strength setup on demand and chooses its fallback address from where the member came.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const StrengthSetupScreen = lazyScreen(
  () => import('@/strength/setup/StrengthSetupScreen'),
  'StrengthSetupScreen',
  {
    title: 'Силовая цель',
  },
);

export default function StrengthSetupRoute() {
  // Only return_to=plan leads to the plan; a missing or different value leads to the profile.
  const isFromPlan = addressText(useLocalSearchParams().return_to) === 'plan';
  return <StrengthSetupScreen fallback={isFromPlan ? '/plan' : '/profile'} />;
}
