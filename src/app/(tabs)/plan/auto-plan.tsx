import { useLocalSearchParams } from 'expo-router';
import { loadEditor } from '@/autoPlan/loadEditor';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { goBack } from '@/ui/goBack';
import { Screen } from '@/ui/Screen';

export default function AutoPlanRoute() {
  const route = useLocalSearchParams();
  const editor = useLoadedLater(loadEditor);
  return editor ? (
    <editor.AutoPlanScreen route={route} />
  ) : (
    <Screen title="AI планер" onBack={() => goBack('/plan')} />
  );
}
