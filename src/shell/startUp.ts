import { errorFields, log } from '@/lib/log';
import { registerDefaultMutationOutboxHandlers } from '@/lib/mutationOutbox/handlers/defaultHandlers';
import { activateMutationOutboxAccount } from '@/lib/mutationOutbox/runtime';
import { hydrateLoggedInProfileOnBoot } from '@/lib/session/authSessionService';
import { appState } from '@/platform/appState';

const OCCASIONS = {
  app_boot: 'profile boot hydrate failed',
  app_foreground: 'profile foreground hydrate failed',
};

function catchUp(occasion: keyof typeof OCCASIONS) {
  hydrateLoggedInProfileOnBoot().catch((error: unknown) => log.warn(OCCASIONS[occasion], errorFields(error)));
  // The outbox plans its own next attempt.
  activateMutationOutboxAccount(occasion).catch(() => {});
}

/** Brings profile and outbox up to date: now, and whenever the app or the network is back. Returns its stop. */
export function runStartUp(): () => void {
  const unregisterHandlers = registerDefaultMutationOutboxHandlers();
  catchUp('app_boot');
  const stops = [
    appState.subscribe((active) => active && catchUp('app_foreground')),
    appState.onConnectionBack(() => catchUp('app_foreground')),
    unregisterHandlers,
  ];
  return () => stops.forEach((stop) => stop());
}
