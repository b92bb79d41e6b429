import { useLocalSearchParams } from 'expo-router';
import { lazy, Suspense } from 'react';
import { readSignInPurpose } from '@/shell/signIn/signInPurpose';

const EmailAuthScreen = lazy(async () => ({
  default: (await import('@/shell/signIn/EmailAuthScreen')).EmailAuthScreen,
}));

export default function EmailAuthRoute() {
  const params = useLocalSearchParams();
  return (
    <Suspense>
      <EmailAuthScreen purpose={readSignInPurpose(params)} />
    </Suspense>
  );
}
