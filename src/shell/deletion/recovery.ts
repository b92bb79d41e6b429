import {
  type AccountDeletionReceipt,
  type DeletionStatus,
  fetchAccountDeletionStatus,
  submitPendingAccountDeletionRequest,
} from '@/lib/accountDeletion/deletionClient';
import { AccountDeletionRecoveryError } from '@/lib/accountDeletion/deletionError';
import {
  canAskStatus,
  markPendingAccountDeletionConfirmed,
  mayResumeDeletion,
  type PendingAccountDeletion,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { pause } from '@/lib/clock';
import { OUTBOX_KEY_PREFIX, outboxKey } from '@/lib/mutationOutbox/storage/outboxKey';
import { AUTH_SESSION_KEY, getAuthSession } from '@/lib/session/authSession';
import { keyValueStore } from '@/platform/keyValueStore';
import { purgeAllLocalAccountData } from '@/lib/accountDeletion/purge';

const MAX_STATUS_CHECKS = 3;
const PAUSE_BETWEEN_CHECKS_MS = 750;

type RecoveryResult = { status: 'none' } | { status: 'purged'; receipt?: AccountDeletionReceipt };

let inFlight: Promise<RecoveryResult> | null = null;

/**
 * Takes a stored deletion as far as it will go: request, wait, purge. Any failure leaves the marker, so the next
 * call goes on from there. Callers share the recovery that is running.
 */
export function resumePendingAccountDeletionRecovery(): Promise<RecoveryResult> {
  return (inFlight ??= runPendingAccountDeletionRecovery().finally(() => (inFlight = null)));
}

async function runPendingAccountDeletionRecovery(): Promise<RecoveryResult> {
  const stored = await readPendingAccountDeletion();
  if (!stored || !(await mayResumeNow(stored))) return { status: 'none' };

  const { marker, receipt } = await confirmWithService(stored);
  if (receipt?.status !== 'completed') await waitForCompletedAccountDeletion(marker);
  // Somebody else may have signed in while we waited.
  if (!(await mayResumeNow(marker))) return { status: 'none' };

  await purgeAllLocalAccountData();
  return { status: 'purged', ...(receipt && { receipt }) };
}

async function mayResumeNow(marker: PendingAccountDeletion): Promise<boolean> {
  const session = await getAuthSession();
  if (!session && (await mayBeInUseByAnother(marker.user_id))) return false;
  return mayResumeDeletion(marker, session?.user_id ?? '');
}

/**
 * Without a session the phone can still be another member's: theirs may be unreadable just now, or have expired
 * with changes unsent, which go out when they sign in again. The purge waits, as it does while they are signed in.
 */
async function mayBeInUseByAnother(userId: string): Promise<boolean> {
  const isAnothersOutbox = (key: string) => key.startsWith(OUTBOX_KEY_PREFIX) && key !== outboxKey(userId);
  return (await keyValueStore.keys()).some((key) => key === AUTH_SESSION_KEY || isAnothersOutbox(key));
}

async function confirmWithService(pending: PendingAccountDeletion) {
  if (canAskStatus(pending)) return { marker: pending };
  const receipt = await submitPendingAccountDeletionRequest(pending);
  const marker = await markPendingAccountDeletionConfirmed({
    pending,
    deletionRequestId: receipt.deletion_request_id,
    statusToken: receipt.status_token,
  });
  return { marker, receipt };
}

async function waitForCompletedAccountDeletion(marker: PendingAccountDeletion) {
  for (let check = 1; ; check++) {
    const { status } = await fetchAccountDeletionStatus(marker);
    if (status === 'completed') return;
    const isMoving = status === 'submitted' || status === 'processing';
    if (!isMoving || check === MAX_STATUS_CHECKS) throw accountDeletionStatusError(status);
    await pause(PAUSE_BETWEEN_CHECKS_MS);
  }
}

function accountDeletionStatusError(status: DeletionStatus) {
  if (status === 'manual_hold') return new AccountDeletionRecoveryError('onHold');
  return new AccountDeletionRecoveryError(status === 'failed' ? 'failed' : 'stillProcessing');
}
