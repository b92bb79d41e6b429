import { router } from 'expo-router';
import { useState } from 'react';
import { type AuthSession, getAuthSession, signedInUserId } from '@/lib/session/authSession';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { useOnFocus } from '@/ui/useOnFocus';
import { ComingSoonScreen } from './ComingSoonScreen';

/** The welcome and every sign-in end at the profile, so even unbuilt it has to lead to the sign-in and onward. */
export function ProfileComingSoonScreen() {
  const [session, setSession] = useState<AuthSession | null>();
  useOnFocus(() => getAuthSession().then(setSession));

  return (
    <ComingSoonScreen
      title="Профиль"
      icon="account-outline"
      text="Здесь будут ваши данные, цель и членство в кооперативе."
      back="/(tabs)"
    >
      {session !== undefined && <Account session={session} />}
    </ComingSoonScreen>
  );
}

const openSignIn = () => router.push('/auth/email');

function Account({ session }: { session: AuthSession | null }) {
  if (!signedInUserId(session)) return <Button label="Войти по email" onPress={openSignIn} />;
  return (
    <>
      <AppText variant="small" tone="accent" centered>
        {session?.email ? `Вы вошли как ${session.email}` : 'Вы вошли в аккаунт'}
      </AppText>
      <Button label="Открыть «Сегодня»" onPress={() => router.navigate('/(tabs)')} />
      <Button label="Сменить аккаунт" variant="quiet" onPress={openSignIn} />
    </>
  );
}
