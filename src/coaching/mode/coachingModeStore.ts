import { isTimeoutError } from '@/lib/api/deadline';
import { clock, MINUTE_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { readRecord } from '@/lib/read';
import { onClear } from '@/lib/session/memberData';
import { type CoachingMode, type CoachingRole, decodeCoachingMode } from './coachingRole';

export interface CoachingModeState {
  /** Whose state it is; empty when nobody's. */
  owner: string;
  /** Never one of mode "unknown". */
  projection: CoachingMode | null;
  /** When the service last confirmed the projection; null while it is in doubt. */
  checkedAt: number | null;
  refreshing: boolean;
  /** Why the last check failed, in the member's words. */
  error: string;
  /** It failed for want of an answer, which says nothing against the mode. */
  unanswered: boolean;
}

/** Given to every refresh, so that the store knows neither the session nor the service. */
export interface ModeSource {
  /** The signed-in user's id, empty for a guest. */
  identity: () => Promise<string>;
  read: (owner: string) => Promise<CoachingRole>;
}

type Stage = 'identity' | 'request' | 'response';

/** How long a confirmed mode can be relied on. */
export const MODE_VALID_MS = 5 * MINUTE_MS;

const emptyState = (owner = ''): CoachingModeState => ({
  owner,
  projection: null,
  checkedAt: null,
  refreshing: false,
  error: '',
  unanswered: false,
});

export function hasUsableMode({ projection, checkedAt }: CoachingModeState, now = clock.now()): boolean {
  if (!projection || projection.mode === 'unknown' || checkedAt === null) return false;
  // A clock that was set back tells nothing about the mode's age.
  return now >= checkedAt && now - checkedAt < MODE_VALID_MS;
}

export function modeFailure(error: unknown, stage: Stage): string {
  const { status, name } = readRecord(error);
  if (status === 401) return 'Сессия истекла или изменилась. Войдите в аккаунт заново.';
  if (status === 403) return 'Сервер не разрешил доступ к этому режиму.';
  if (stage === 'identity') return 'Не удалось прочитать сессию аккаунта.';
  if (stage === 'response') return 'Сервер вернул неполный или устаревший режим.';
  if (typeof status === 'number') {
    return status === 429 || status >= 500
      ? `Сервис проверки режима временно недоступен (${status}).`
      : `Сервер не подтвердил режим (${status}).`;
  }
  if (name === 'AbortError' || isTimeoutError(error)) {
    return 'Сервер не ответил на проверку режима вовремя.';
  }
  if (name === 'SyntaxError') return 'Сервер вернул неверный формат режима.';
  if (name === 'TypeError') return 'Не удалось подключиться к серверу для проверки режима.';
  return 'Запрос проверки режима не завершился.';
}

/** The connection's or the service's trouble. A hotel's Wi-Fi belongs here too, which answers with a page of its own. */
function isUnanswered(error: unknown): boolean {
  const { status } = readRecord(error);
  return typeof status !== 'number' || status === 408 || status === 429 || status >= 500;
}

/** It leaves a confirmed mode as it was. */
const isPassing = (error: unknown) => isUnanswered(error) && readRecord(error).name !== 'SyntaxError';

/** Who coaches the signed-in member, as the service last confirmed it. Reads once for all who ask at a time. */
export function createCoachingModeStore(now = () => clock.now(), rereadAfterMs = MINUTE_MS) {
  const store = createStore(emptyState());
  let generation = 0;
  let running: Promise<CoachingModeState> | null = null;

  /** Whatever is on its way publishes nothing any more. */
  function drop(state: CoachingModeState) {
    generation += 1;
    running = null;
    store.set(state);
  }

  const reset = () => drop(emptyState());

  function wasConfirmedJustNow(): boolean {
    const { checkedAt } = store.get();
    // Nor does a clock that was set back put the next reading off.
    return checkedAt !== null && now() >= checkedAt && now() - checkedAt < rereadAfterMs;
  }

  async function check(owner: string, source: ModeSource, force: boolean): Promise<CoachingModeState> {
    const mine = generation;
    const isCurrent = () => mine === generation;
    let stage: Stage = 'identity';

    async function confirmIdentity() {
      stage = 'identity';
      const signedIn = await source.identity();
      if (signedIn !== owner) {
        if (isCurrent()) reset();
        throw new Error('Аккаунт изменился.');
      }
      if (!isCurrent()) throw new Error('Состояние обновилось. Повторите проверку.');
    }

    try {
      await confirmIdentity();
      if (!force && wasConfirmedJustNow()) return store.get();

      store.set({ ...store.get(), refreshing: true, error: '', unanswered: false });
      stage = 'request';
      const role = await source.read(owner);
      await confirmIdentity();

      stage = 'response';
      const projection = decodeCoachingMode(role, owner);
      if (projection.mode === 'unknown') throw new Error('Неполный режим.');
      const held = store.get().projection;
      if (held && projection.role.revision < held.role.revision) {
        throw new Error('Получено устаревшее состояние. Повторите проверку.');
      }
      store.set({ ...emptyState(owner), projection, checkedAt: now() });
      return store.get();
    } catch (error) {
      await settleFailure(error, stage);
      throw error;
    }

    async function settleFailure(error: unknown, failedStage: Stage) {
      if (!isCurrent()) return;
      const { status } = readRecord(error);
      const isKept = failedStage === 'request' && isPassing(error);
      if (isKept && hasUsableMode(store.get(), now())) {
        const signedIn = await source.identity().catch(() => '');
        if (!isCurrent()) return;
        if (signedIn !== owner) return reset();
      }
      const { projection, checkedAt } = store.get();
      const isGone = failedStage === 'identity' || status === 401 || status === 403;
      store.set({
        owner,
        projection: isGone ? null : projection,
        // A failure never makes a mode last longer.
        checkedAt: isKept && hasUsableMode(store.get(), now()) ? checkedAt : null,
        refreshing: false,
        error: modeFailure(error, failedStage),
        unanswered: failedStage === 'request' && isUnanswered(error),
      });
    }
  }

  return {
    getSnapshot: store.get,
    subscribe: store.subscribe,

    /**
     * Brings the owner's mode up to date, and fails as the check does. Within a minute of the last good one nothing is
     * read, unless `force` is set; that still waits for a check on its way rather than begin another.
     */
    async refresh(owner: string, source: ModeSource, force = false): Promise<CoachingModeState> {
      if (!owner) {
        reset();
        return store.get();
      }
      if (owner !== store.get().owner) drop(emptyState(owner));
      if (running) return running;
      const mine = check(owner, source, force).finally(() => {
        if (running === mine) running = null;
      });
      return (running = mine);
    },

    /** After a change of roles: the mode stays in sight, and the next check asks the service. */
    invalidate(userId: string) {
      const state = store.get();
      if (userId && userId !== state.owner) return;
      drop({ ...state, checkedAt: null, refreshing: false });
    },

    reset,
  };
}

export const coachingModeStore = createCoachingModeStore();
onClear('answers', coachingModeStore.reset);
