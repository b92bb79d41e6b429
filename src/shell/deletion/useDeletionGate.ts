import { useEffect, useState, useSyncExternalStore } from 'react';
import {
  ACCOUNT_DELETION_RECOVERY_RETRY_EVENT,
  mayResumeDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { appEvents } from '@/platform/appEvents';
import { createDeletionGate, isRecoveryActive, mayStartUp } from './deletionGate';
import { useDeletionRecoveryAccount } from './useDeletionRecoveryAccount';

interface BannerFacts {
  recoveryActive: boolean;
  owned: boolean;
  path: string;
  dismissed: boolean;
}

export function showDeletionRecoveryBanner({ recoveryActive, owned, path, dismissed }: BannerFacts): boolean {
  return recoveryActive && owned && !dismissed && !path.startsWith('/auth');
}

/** Runs the gate for whoever holds the phone, and again when that changes or a retry is asked for. */
export function useDeletionGate(path: string, authGeneration: number) {
  const [gate] = useState(createDeletionGate);
  const [retries, setRetries] = useState(0);
  const [dismissed, setDismissed] = useState(false);
  const state = useSyncExternalStore(gate.subscribe, gate.get);
  const account = useDeletionRecoveryAccount(path, authGeneration + retries);

  useEffect(() => {
    // A retry comes from an app that is in use; from then on its start-up is not interrupted any more.
    if (account !== null) void gate.run(account, { holdStartUp: retries === 0 });
  }, [gate, account, retries]);

  useEffect(
    () =>
      appEvents.listen(ACCOUNT_DELETION_RECOVERY_RETRY_EVENT, () => {
        setDismissed(false);
        setRetries((count) => count + 1);
      }),
    [],
  );

  const { recovery, marker } = state;
  const owned = marker !== null && account !== null && mayResumeDeletion(marker, account);
  const recoveryActive = isRecoveryActive(recovery);
  return {
    running: mayStartUp(state),
    purged: recovery.kind === 'purged',
    banner: showDeletionRecoveryBanner({ recoveryActive, owned, path, dismissed }) && {
      error: recovery.kind === 'failed' ? recovery.error : null,
      onRetry: () => setRetries((count) => count + 1),
      onDismiss: () => setDismissed(true),
    },
  };
}
