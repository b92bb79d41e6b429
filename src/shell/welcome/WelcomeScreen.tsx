import { router } from 'expo-router';
import { useEffect, useState } from 'react';
import { pause } from '@/lib/clock';
import { hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { Button } from '@/ui/Button';
import { DOUBLE_TAP_MS } from '@/ui/motion';
import { Screen } from '@/ui/Screen';
import { setHasSeenWelcome } from '../welcomeFlag';
import { type Accepted, Consents } from './Consents';
import { HowItWorks } from './HowItWorks';
import { Introduction } from './Introduction';

const START = 'Начать настройку';

/** The consents only unlock the button: they are neither stored nor sent. */
export function WelcomeScreen() {
  const [accepted, setAccepted] = useState<Accepted>({ terms: false, privacy: false, beta: false });
  const [busy, setBusy] = useState(false);

  useEffect(() => void hydrateLoggedInProfileOnBoot(), []);

  async function start() {
    setBusy(true);
    // The tabs take this button's place, and would get the second tap of a double tap.
    await Promise.all([setHasSeenWelcome(true), pause(DOUBLE_TAP_MS)]);
    // Takes this screen's place, or returns to the tabs if a link has put them beneath it.
    router.dismissTo('/(tabs)/profile');
    setBusy(false);
  }

  return (
    <Screen>
      <Introduction />
      <HowItWorks />
      <Consents
        accepted={accepted}
        onToggle={(key) => setAccepted((was) => ({ ...was, [key]: !was[key] }))}
      />
      <Button
        label={busy ? '' : START}
        aria-label={START}
        busy={busy}
        disabled={!Object.values(accepted).every(Boolean)}
        onPress={() => void start()}
      />
    </Screen>
  );
}
