import { createStore } from '@/lib/createStore';
import { getAuthSession, knownUserId, signedInUserId } from '@/lib/session/authSession';
import { onClear } from '@/lib/session/memberData';
import { createStoredRecord } from '@/lib/storedRecord';
import type { CoachingMode } from './coachingRole';

interface Opening {
  userId: string;
  /** As the service last confirmed it; unknown to a phone that has never heard. */
  mode: CoachingMode['mode'];
  /** Nobody has confirmed it. */
  isAssumed?: boolean;
}

const kept = createStoredRecord('coachingOpening', {
  version: 1,
  maxChars: 500,
  decode: ({ mode }): Pick<Opening, 'mode'> | null =>
    mode === 'coached' || mode === 'independent' ? { mode } : null,
});

/**
 * What the phone remembers of the signed-in member, so that their own screens open without a connection: those are
 * open to everybody, coached or not. Null until it has been read. Part of the app's start, so it knows nothing else of
 * coaching.
 */
export const memberOpening = createStore<Opening | null>(null);
onClear('coachingOpening', () => memberOpening.set(null));

const isKnown = (userId: string) => memberOpening.get()?.userId === userId;

/** Never fails. Early in the app's start it saves the first screen a wait. */
export async function recallOpening(): Promise<void> {
  const userId = signedInUserId(await getAuthSession());
  if (!userId || isKnown(userId)) return;
  const mode = (await kept.read(userId))?.mode ?? 'unknown';
  // The service may have answered meanwhile, or another member signed in.
  if (!isKnown(userId) && knownUserId() === userId) memberOpening.set({ userId, mode });
}

/**
 * A phone that has never heard of a member's mode, and gets no answer, has nothing of a trainer's to show. So it opens
 * what it can: their own screens.
 */
export function assumeOwnScreens(userId: string) {
  if (isKnown(userId) && memberOpening.get()?.mode === 'unknown') {
    memberOpening.set({ userId, mode: 'independent', isAssumed: true });
  }
}

export function rememberOpening({ userId, mode }: Opening) {
  const known = memberOpening.get();
  if (known?.userId === userId && known.mode === mode && !known.isAssumed) return;
  memberOpening.set({ userId, mode });
  void kept.write(userId, { mode });
}
