/*
 * Shows the planner with the whole address as its route; the tab layout loads the same code ahead.
 */
import { useLocalSearchParams } from 'expo-router';
import { loadEditor } from '@/autoPlan/loadEditor';
import { lazyScreen } from '@/shell/lazyScreen';

const AutoPlanScreen = lazyScreen(loadEditor, 'AutoPlanScreen', { title: 'AI планер', back: '/plan' });

export default function AutoPlanRoute() {
  return <AutoPlanScreen route={useLocalSearchParams()} />;
}
