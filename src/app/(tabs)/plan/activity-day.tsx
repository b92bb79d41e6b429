import { useLocalSearchParams } from 'expo-router';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { Screen } from '@/ui/Screen';

const loadScreens = () => import('@/plan/planScreens');

export default function ActivityDayRoute() {
  const address = useLocalSearchParams();
  const screens = useLoadedLater(loadScreens);
  return screens ? <screens.ActivityDayScreen address={address} /> : <Screen />;
}
