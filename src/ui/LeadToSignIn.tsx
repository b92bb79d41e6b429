import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { NO_WEIGHT_TEXT } from '@/lib/profile/profileRecord';
import { Button } from './Button';
import { Tappable } from './Tappable';

export const openProfile = () => router.push('/profile');

export function isProfileAuthError(message: string): boolean {
  return /авториз|email|аккаунт|auth|required/i.test(message);
}

/** Trying again won't help: it takes a sign-in, or a profile that is filled in. */
export const leadsToProfile = (message: string) => isProfileAuthError(message) || message === NO_WEIGHT_TEXT;

/** For a failure that only a sign-in would mend: nothing for any other. */
export function SignInButton({ message }: { message: string }) {
  if (!isProfileAuthError(message) && message !== 'HTTP 401') return null;
  return <Button label="Открыть профиль и войти" pressedStyle={{ opacity: 0.85 }} onPress={openProfile} />;
}

/** Goes round a drawn failure. One that the profile would mend gets a button to it; a sign-in also becomes a link. */
export function LeadToSignIn({ message, children }: { message: string; children: ReactNode }) {
  if (message === NO_WEIGHT_TEXT) {
    return (
      <>
        {children}
        <Button label="Заполнить профиль" onPress={openProfile} />
      </>
    );
  }
  if (!isProfileAuthError(message)) return children;
  return (
    <>
      <Tappable
        role="link"
        aria-label="Открыть профиль для авторизации"
        accessibilityHint={message}
        pressedStyle={{ opacity: 0.72 }}
        onPress={openProfile}
      >
        {children}
      </Tappable>
      <SignInButton message={message} />
    </>
  );
}
