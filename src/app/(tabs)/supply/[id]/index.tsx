/*
 * Shows one supply programme and, for a visitor from the plan, works out which day and section to
 * return to.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressId, addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const SupplyProgramScreen = lazyScreen(
  () => import('@/supply/programme/SupplyProgramScreen'),
  'SupplyProgramScreen',
  { title: 'Модуль обеспечения', back: '/supply' },
);

export default function SupplyProgrammeRoute() {
  const address = useLocalSearchParams();
  const id = addressId(address.id);
  // The fallback applies to an empty result as well as a missing one.
  const section = addressId(address.returnSection) || 'nutrition';
  // The plan names its days by their number in the week.
  const day = addressText(address.from) === 'plan' && addressId(address.returnDay);
  // The key remounts the screen for another programme, so no state carries over. Unless the
  // address has both from=plan and a day, returnTo is null.
  return <SupplyProgramScreen key={id} id={id} returnTo={day ? { day, section } : null} />;
}
