import { useLocalSearchParams } from 'expo-router';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { Screen } from '@/ui/Screen';

const loadScreens = () => import('@/plan/planScreens');

export default function PlanRoute() {
  const link = useLocalSearchParams();
  const screens = useLoadedLater(loadScreens);
  return screens ? <screens.PlanTab link={link} /> : <Screen />;
}
