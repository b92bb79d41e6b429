/*
 * Loads the e-mail sign-in screen on demand; readSignInPurpose derives from the address what the
 * sign-in is for.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/shell/lazyScreen';
import { readSignInPurpose } from '@/shell/signIn/signInPurpose';

const EmailAuthScreen = lazyScreen(() => import('@/shell/signIn/EmailAuthScreen'), 'EmailAuthScreen', {
  back: '/(tabs)',
});

export default function EmailAuthRoute() {
  return <EmailAuthScreen purpose={readSignInPurpose(useLocalSearchParams())} />;
}
