import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet } from 'react-native';
import { pause } from '@/lib/clock';
import { hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { reducedMotion } from '@/platform/reducedMotion';
import { Button } from '@/ui/Button';
import { DOUBLE_TAP_MS } from '@/ui/motion';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { setHasSeenWelcome } from '../welcomeFlag';
import { type Accepted, Consents } from './Consents';
import { HowItWorks } from './HowItWorks';
import { Introduction } from './Introduction';

const START = 'Начать настройку';

/** The consents only unlock the button: they are neither stored nor sent. */
export function WelcomeScreen() {
  const [accepted, setAccepted] = useState<Accepted>({ terms: false, privacy: false, beta: false });
  const [busy, setBusy] = useState(false);
  const scrollRef = useRef<ScrollView>(null);
  const consents = Object.values(accepted);
  const acceptedCount = consents.filter(Boolean).length;
  const isAllAccepted = acceptedCount === consents.length;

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
    <Screen
      scrollRef={scrollRef}
      footer={
        <>
          {/* The consents end the page, so the locked button would otherwise not say what it waits for. */}
          <Button
            variant="quiet"
            compact
            icon={isAllAccepted ? 'check' : 'chevron-down'}
            label={`Согласия: ${acceptedCount} из ${consents.length}`}
            style={styles.toConsents}
            onPress={() => scrollRef.current?.scrollToEnd({ animated: !reducedMotion.get() })}
          />
          <Button
            label={busy ? '' : START}
            aria-label={START}
            busy={busy}
            disabled={!isAllAccepted}
            onPress={() => void start()}
          />
        </>
      }
    >
      <Introduction />
      <HowItWorks />
      <Consents
        accepted={accepted}
        onToggle={(key) => setAccepted((was) => ({ ...was, [key]: !was[key] }))}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ toConsents: { alignSelf: 'stretch', marginVertical: -space.sm } });
