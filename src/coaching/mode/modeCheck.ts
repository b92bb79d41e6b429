import { clock, SECOND_MS } from '@/lib/clock';
import { coachingEnabled } from '@/lib/coaching/coachingEnabled';
import { createStore } from '@/lib/createStore';
import { readText } from '@/lib/read';
import { loadAuthSession, signedInUserId } from '@/lib/session/authSession';
import { memberTurn } from '@/lib/session/memberTurn';
import { appEvents } from '@/platform/appEvents';
import { appState } from '@/platform/appState';
import { coachingModeStore, MODE_VALID_MS, modeFailure, type ModeSource } from './coachingModeStore';
import { assumeOwnScreens, recallOpening, rememberOpening } from './opening';

const SIGN_IN_AGAIN = 'Войдите в аккаунт заново.';
/** Early enough that an open screen isn't locked while its mode is confirmed anew. */
const RENEWAL_MS = MODE_VALID_MS - 30 * SECOND_MS;

/** The signed-in user's id, empty for a guest. */
export async function identity(): Promise<string> {
  const session = await loadAuthSession();
  if (session?.logged_in && !readText(session.access_token)) {
    throw Object.assign(new Error(SIGN_IN_AGAIN), { status: 401 });
  }
  return signedInUserId(session);
}

const source: ModeSource = {
  identity,
  // Loaded apart: the first drawing has no use for the way to the service.
  read: async (owner) => (await import('../transport/ownCoaching')).readCoaching(owner),
};

coachingModeStore.subscribe(() => {
  const { owner, projection } = coachingModeStore.getSnapshot();
  if (projection) rememberOpening({ userId: owner, mode: projection.mode });
});

export interface ModeCheckState {
  /** As the last check has read them. */
  userId: string;
  /** The screen is in view, and the last check has read the session. */
  visible: boolean;
  /** Takes the place of the store's error. */
  message: string;
}

/** One screen's part in keeping the mode up to date: it asks when it comes into view, and as long as it stays. */
export function createModeCheck() {
  const state = createStore<ModeCheckState>({ userId: '', visible: false, message: '' });
  let isFocused = false;
  let newest = 0;
  let lastError = '';
  let renewal: ReturnType<typeof setTimeout> | undefined;

  async function check(force = false): Promise<void> {
    const mine = ++newest;
    let userId: string;
    try {
      userId = await identity();
    } catch (error) {
      if (mine !== newest) return;
      coachingModeStore.reset();
      return state.patch({ userId: '', message: modeFailure(error, 'identity') });
    }
    if (mine !== newest) return;
    state.patch({ userId, visible: isFocused && appState.isActive() });
    if (!userId) {
      coachingModeStore.reset();
      return state.patch({ message: SIGN_IN_AGAIN });
    }
    if (!coachingEnabled) return state.patch({ message: 'Тренерская программа отключена в этой сборке.' });

    state.patch({ message: '' });
    const recalled = recallOpening();
    try {
      await coachingModeStore.refresh(userId, source, force);
    } catch {
      await recalled;
      const { owner, unanswered } = coachingModeStore.getSnapshot();
      const isOvertaken = owner !== userId;
      if (!isOvertaken && unanswered) assumeOwnScreens(userId);
      if (mine === newest && isOvertaken) state.patch({ message: 'Аккаунт изменился. Повторите проверку.' });
    }
  }

  /** A change of roles has put the mode in doubt, and the screen says that it is being checked. */
  function checkInvalidated() {
    const { projection, checkedAt, refreshing, error } = coachingModeStore.getSnapshot();
    // A check that fails has put an error of its own there.
    const isForgotten = projection !== null && checkedAt === null && !refreshing && error === lastError;
    lastError = error;
    if (isForgotten && state.get().visible) void check();
  }

  /** What is on its way says nothing about the screen any more. */
  function hide() {
    newest += 1;
    state.patch({ visible: false });
  }

  /** Checks shortly before the mode expires, once more when it does, and when a clock that was set back is right again. */
  function planRenewal() {
    clearTimeout(renewal);
    const { checkedAt } = coachingModeStore.getSnapshot();
    if (!state.get().visible || checkedAt === null) return;
    const ageMs = clock.now() - checkedAt;
    const dueMs = [0, RENEWAL_MS, MODE_VALID_MS].find((moment) => moment > ageMs);
    if (dueMs === undefined) return;
    renewal = setTimeout(() => {
      // The mode may have ceased to be usable, which nothing else would tell the screen.
      state.set({ ...state.get() });
      void check();
    }, dueMs - ageMs);
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    check,

    focus() {
      isFocused = true;
      void check();
    },
    blur() {
      isFocused = false;
      hide();
    },

    /** For as long as the screen exists. */
    open(): () => void {
      const stops = [
        state.subscribe(planRenewal),
        coachingModeStore.subscribe(planRenewal),
        coachingModeStore.subscribe(checkInvalidated),
        appState.subscribe((active) => {
          hide();
          if (active && isFocused) void check(true);
        }),
        // A sign-in or a deletion may end after its member has come here. A reading on its way notices by itself.
        memberTurn.subscribe(() => {
          if (isFocused && !coachingModeStore.getSnapshot().refreshing) void check();
        }),
        appEvents.listen('velmo.auth.session.invalidated', () => {
          newest += 1;
          coachingModeStore.reset();
          state.patch({ userId: '', message: SIGN_IN_AGAIN });
        }),
      ];
      return () => {
        newest += 1;
        clearTimeout(renewal);
        stops.forEach((stop) => stop());
      };
    },
  };
}
