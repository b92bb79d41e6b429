import { useLocalSearchParams } from 'expo-router';
import { loadPlanScreens } from '@/plan/loadPlanScreens';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { Screen } from '@/ui/Screen';

export default function ActivityDayRoute() {
  const address = useLocalSearchParams();
  const screens = useLoadedLater(loadPlanScreens);
  return screens ? <screens.ActivityDayScreen address={address} /> : <Screen />;
}
