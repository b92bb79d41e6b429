/*
 * Records that an account is to be deleted, then signals that there is work to do. A marker
 * already stored for this user is kept with its request id, so asking again continues the same
 * request; one that belongs to another account stops everything before a write.
 */
import {
  ACCOUNT_DELETION_RECOVERY_RETRY_EVENT,
  isRequestId,
  ownsDeletionRecovery,
  persistPendingAccountDeletion,
  readPendingAccountDeletion,
} from '@/lib/accountDeletion/pendingAccountDeletion';
import { clock } from '@/lib/clock';
import { appEvents } from '@/platform/appEvents';
import { crypto } from '@/platform/crypto';

function createAccountDeletionRequestId(): string {
  try {
    const id = `ader_${crypto.randomUuid().trim().toLowerCase()}`;
    if (isRequestId(id)) return id;
  } catch {
    // Reported below, like a source that gives nonsense.
  }
  throw new Error(
    'Не удалось безопасно создать запрос на удаление. Перезапустите приложение и повторите попытку.',
  );
}

/** Stores the marker and wakes the shell, which carries the deletion out. */
export async function requestAccountDeletion(userId: string): Promise<void> {
  const stored = await readPendingAccountDeletion();
  if (stored && !ownsDeletionRecovery(stored.user_id, userId)) {
    throw new Error(
      'Сохранённый запрос относится к другому аккаунту. Локальные данные не изменены — обратитесь в поддержку.',
    );
  }
  // A new id is made only when nothing is stored. If that throws, nothing is written.
  await persistPendingAccountDeletion(
    stored ?? {
      schema_version: 2,
      request_id: createAccountDeletionRequestId(),
      user_id: userId,
      phase: 'requesting',
      created_at: new Date(clock.now()).toISOString(),
    },
  );
  // Must follow the awaited write, so that a listener finds the marker.
  appEvents.emit(ACCOUNT_DELETION_RECOVERY_RETRY_EVENT);
}
