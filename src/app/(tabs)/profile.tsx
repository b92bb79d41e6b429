/*
 * Loads the profile tab on demand and passes it three values of the address.
 */
import { useLocalSearchParams } from 'expo-router';
import { addressText } from '@/lib/addressValues';
import { lazyScreen } from '@/shell/lazyScreen';

const ProfileTab = lazyScreen(() => import('@/profile/screen/ProfileTab'), 'ProfileTab', {
  title: 'Профиль',
  back: '/(tabs)',
});

export default function ProfileRoute() {
  // Each may be missing or repeated, hence addressText around every one.
  const { focus, reason, reload } = useLocalSearchParams();
  return <ProfileTab focus={addressText(focus)} reason={addressText(reason)} reload={addressText(reload)} />;
}
