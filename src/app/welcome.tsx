/*
 * Loads the welcome screen when first rendered; Suspense has no fallback, so nothing shows
 * meanwhile.
 */
import { lazy, Suspense } from 'react';

const WelcomeScreen = lazy(async () => ({
  default: (await import('@/shell/welcome/WelcomeScreen')).WelcomeScreen,
}));

export default function WelcomeRoute() {
  return (
    <Suspense>
      <WelcomeScreen />
    </Suspense>
  );
}
