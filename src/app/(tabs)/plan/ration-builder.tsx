import { useLocalSearchParams } from 'expo-router';
import { readText } from '@/lib/read';
import { lazyScreen } from '@/shell/lazyScreen';

const RationBuilderScreen = lazyScreen(() => import('@/ration/RationBuilderScreen'), 'RationBuilderScreen', {
  title: 'Ручной рацион',
  back: '/plan',
});

export default function RationBuilderRoute() {
  const { ymd, open_slot } = useLocalSearchParams();
  return <RationBuilderScreen ymd={readText(ymd)} openSlot={readText(open_slot)} />;
}
