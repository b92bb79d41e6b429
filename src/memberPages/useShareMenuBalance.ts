/*
 * Supplies a screen with the share balance as one value, read when the screen gains focus and set
 * back to loading on blur, on a change of member and on a change in the app's activity. A
 * newest-run guard stands between the request and the state, so an answer that arrives after a
 * reset is dropped.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { coachingFinance } from '@/coaching/transport/coachingClients';
import { createNewestRun } from '@/lib/newestRun';
import { ownIdentity } from '@/lib/session/authSession';
import { memberTurn } from '@/lib/session/memberTurn';
import { appState } from '@/platform/appState';

export interface ShareMenuBalance {
  /** In kopecks. */
  balance: number | null;
  /** "loading", "unauthenticated", "error", or the account's own. */
  status: string;
}

const LOADING: ShareMenuBalance = { balance: null, status: 'loading' };

async function readBalance(): Promise<ShareMenuBalance> {
  // Identity comes first, so a signed-out visitor gets a status without asking the finance
  // service.
  if (!(await ownIdentity())) return { balance: null, status: 'unauthenticated' };
  const { account } = await coachingFinance.share();
  if (!account.exists) return { balance: null, status: 'not_opened' };
  // An empty status on an existing account counts as active.
  return { balance: account.available_minor, status: account.status || 'active' };
}

/** Asked anew at every look, and forgotten between them: the phone keeps a picture of apps in the background. */
export function useShareMenuBalance(enabled: boolean): ShareMenuBalance {
  const [shown, show] = useState(LOADING);

  useFocusEffect(
    useCallback(() => {
      if (!enabled) return;
      const loads = createNewestRun();

      function reset() {
        loads.cancel();
        show(LOADING);
      }

      async function load() {
        const run = loads.begin();
        // A failed read becomes a status here, which lets the callers start `load` without waiting
        // for it.
        const answer = await readBalance().catch((): ShareMenuBalance => ({
          balance: null,
          status: 'error',
        }));
        if (run.isCurrent()) show(answer);
      }

      void load();
      const stops = [
        memberTurn.subscribe(reset),
        appState.subscribe((active) => {
          // Going inactive clears the figure, and coming back shows loading until the new read
          // ends.
          reset();
          if (active) void load();
        }),
      ];
      return () => {
        stops.forEach((stop) => stop());
        reset();
      };
    }, [enabled]),
  );

  return shown;
}
