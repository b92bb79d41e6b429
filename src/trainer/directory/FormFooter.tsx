import type { ReactNode } from 'react';
import { AppText } from '@/ui/AppText';

/** The main action of a form, and over it how the last attempt has ended. */
export function FormFooter({ message, children }: { message: string; children: ReactNode }) {
  return (
    <>
      {!!message && (
        <AppText variant="small" tone="warning" aria-live="polite">
          {message}
        </AppText>
      )}
      {children}
    </>
  );
}
