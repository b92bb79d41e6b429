import type { AccountDeletionRecoveryError } from '@/lib/accountDeletion/deletionError';
import {
  MARKER_INVALID,
  MARKER_UNREADABLE,
  mayResumeDeletion,
  type PendingAccountDeletion,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { createStore } from '@/lib/createStore';
import { log } from '@/lib/log';

export interface DeletionError {
  message: string;
  canReauthenticate: boolean;
  code: string;
}

type Recovery =
  { kind: 'none' } | { kind: 'checking' } | { kind: 'failed'; error: DeletionError } | { kind: 'purged' };

interface GateState {
  /** Start-up may run, unless the phone has just been purged. */
  bootReady: boolean;
  recovery: Recovery;
  /** As it was last read; a read that fails leaves it. */
  marker: PendingAccountDeletion | null;
}

export const mayStartUp = ({ bootReady, recovery }: GateState) => bootReady && recovery.kind !== 'purged';

export const isRecoveryActive = ({ kind }: Recovery) => kind === 'checking' || kind === 'failed';

/** Holds start-up back until a stored deletion has had its turn, so that nothing is synced for a dying account. */
export function createDeletionGate() {
  const store = createStore<GateState>({ bootReady: false, recovery: { kind: 'none' }, marker: null });
  // Not `createNewestRun`: a run signs the member out, and must go on.
  let latestRun = 0;

  /** Never fails. A run that a newer one has overtaken changes nothing any more. */
  async function run(accountUserId: string, { holdStartUp }: { holdStartUp: boolean }) {
    const mine = ++latestRun;
    const change = (fields: Partial<GateState>) => {
      if (mine === latestRun) store.patch(fields);
    };

    const { bootReady, recovery } = store.get();
    change({
      bootReady: bootReady && !holdStartUp,
      recovery: { kind: isRecoveryActive(recovery) ? 'checking' : 'none' },
    });
    try {
      const marker = await readPendingAccountDeletion();
      if (mine !== latestRun) return;
      if (!marker || !mayResumeDeletion(marker, accountUserId)) {
        return change({ marker, recovery: { kind: 'none' }, bootReady: true });
      }
      change({ marker, recovery: { kind: 'checking' } });
      const { resumePendingAccountDeletionRecovery } = await import('./recovery');
      const { status } = await resumePendingAccountDeletionRecovery();
      change({ recovery: { kind: status }, bootReady: true });
    } catch (failure) {
      const name = failure instanceof Error ? failure.name : 'Error';
      log.warn('account deletion local cleanup recovery failed', { name });
      change({ recovery: { kind: 'failed', error: describe(failure) }, bootReady: true });
    }
  }

  return { get: store.get, subscribe: store.subscribe, run };
}

/** By its name: its class and its texts are loaded only for a recovery. */
const isRecoveryError = (failure: unknown): failure is AccountDeletionRecoveryError =>
  failure instanceof Error && failure.name === 'AccountDeletionRecoveryError';

function describe(failure: unknown): DeletionError {
  const code = isRecoveryError(failure) ? failure.code : 'unknown';
  const canReauthenticate = code === 'auth_required' || code === 'recent_auth_required';
  return { code, canReauthenticate, message: textFor(failure instanceof Error ? failure.message : '') };
}

function textFor(message: string): string {
  if (message === MARKER_UNREADABLE || message === MARKER_INVALID) {
    return 'Сохранённый запрос на удаление повреждён. Данные не загружены и не отправляются. Обратитесь в поддержку.';
  }
  return message || 'Не удалось безопасно продолжить удаление. Локальные данные сохранены.';
}
