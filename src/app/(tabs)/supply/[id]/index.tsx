import { useLocalSearchParams } from 'expo-router';
import { addressDay, addressId, addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyProgramScreen = lazyScreen(
  () => import('@/supply/programme/SupplyProgramScreen'),
  'SupplyProgramScreen',
  { title: 'Модуль обеспечения', back: '/supply' },
);

export default function SupplyProgrammeRoute() {
  const address = useLocalSearchParams();
  const id = addressId(address.id);
  const day = addressText(address.from) === 'plan' ? addressDay(address.returnDay) : null;
  const section = addressText(address.returnSection) || 'nutrition';
  return <SupplyProgramScreen key={id} id={id} returnTo={day && { day, section }} />;
}
