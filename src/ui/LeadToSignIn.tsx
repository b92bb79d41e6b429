import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { Button } from './Button';
import { Tappable } from './Tappable';

export const openProfile = () => router.push('/profile');

export function isProfileAuthError(message: string): boolean {
  return /авториз|email|аккаунт|auth|required/i.test(message);
}

/** Goes round a drawn failure. One that a sign-in would mend becomes a link to the profile, with a button under it. */
export function LeadToSignIn({ message, children }: { message: string; children: ReactNode }) {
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
      <Button label="Открыть профиль и войти" pressedStyle={{ opacity: 0.85 }} onPress={openProfile} />
    </>
  );
}
