import { useLocalSearchParams } from 'expo-router';
import { loadPlanScreens } from '@/plan/loadPlanScreens';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { Screen } from '@/ui/Screen';

export default function PlanRoute() {
  const link = useLocalSearchParams();
  const screens = useLoadedLater(loadPlanScreens);
  return screens ? <screens.PlanTab link={link} /> : <Screen />;
}
