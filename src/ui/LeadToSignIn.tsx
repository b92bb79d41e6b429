import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { Button } from './Button';
import { Tappable } from './Tappable';

export const openProfile = () => router.push('/profile');

function isProfileAuthError(message: string): boolean {
  return /авториз|email|аккаунт|auth|required/i.test(message);
}

/** For a failure that only a sign-in would mend: nothing for any other. */
export function SignInButton({ message }: { message: string }) {
  if (!isProfileAuthError(message) && message !== 'HTTP 401') return null;
  return <Button label="Открыть профиль и войти" pressedStyle={{ opacity: 0.85 }} onPress={openProfile} />;
}

/** Goes round a drawn failure. One that only a sign-in would mend becomes a link to it, with a button below. */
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
      <SignInButton message={message} />
    </>
  );
}
