import { useLocalSearchParams } from 'expo-router';
import { useLoadedLater } from '@/shell/useLoadedLater';
import { loadShoppingScreen } from '@/shopping/loadShoppingScreen';
import { goBack } from '@/ui/goBack';
import { Screen } from '@/ui/Screen';

export default function ShoppingWeekRoute() {
  const route = useLocalSearchParams();
  const shopping = useLoadedLater(loadShoppingScreen);
  return shopping ? (
    <shopping.ShoppingWeekScreen route={route} />
  ) : (
    <Screen title="Недельная закупка" onBack={() => goBack('/plan')} />
  );
}
