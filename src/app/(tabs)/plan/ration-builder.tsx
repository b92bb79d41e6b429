/*
 * Loads the ration builder on demand for the day and slot given in the address.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const RationBuilderScreen = lazyScreen(() => import('@/ration/RationBuilderScreen'), 'RationBuilderScreen', {
  title: 'Ручной рацион',
  back: '/plan',
});

export default function RationBuilderRoute() {
  // Both pass through addressText, since either may be absent or repeated.
  const { ymd, open_slot } = useLocalSearchParams();
  return <RationBuilderScreen ymd={addressText(ymd)} openSlot={addressText(open_slot)} />;
}
