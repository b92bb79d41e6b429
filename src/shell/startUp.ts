import { errorFields, log } from '@/lib/log';
import { registerDefaultMutationOutboxHandlers } from '@/lib/mutationOutbox/handlers/defaultHandlers';
import { activateMutationOutboxAccount } from '@/lib/mutationOutbox/runtime';
import { settleMealEdit } from '@/lib/nutrition/confirmedMealWrites';
import { getAuthSession, signedInUserId } from '@/lib/session/authSession';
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
  // An edit of an eaten meal that broke off is brought to its end, whichever screen is open.
  getAuthSession()
    .then(signedInUserId)
    .then((userId) => (userId ? settleMealEdit(userId) : null))
    .catch(() => {});
}

/** Brings the member's data up to date: now, and whenever the app or the network is back. Returns its stop. */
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
