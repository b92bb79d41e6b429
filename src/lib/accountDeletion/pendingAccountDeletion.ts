import { keyValueStore } from '@/platform/keyValueStore';
import { parseJson, readRecord, readText } from '../read';

export const PENDING_ACCOUNT_DELETION_KEY = '__dorvak_account_deletion_pending_v1__';
export const ACCOUNT_DELETION_RECOVERY_RETRY_EVENT = 'velmo.accountDeletion.recoveryRetry';
export const MARKER_UNREADABLE = 'account_deletion_marker_unreadable';
export const MARKER_INVALID = 'account_deletion_marker_invalid';

/** The marker of a deletion under way. A phone has one at most, and it is the last thing that a purge removes. */
export interface PendingAccountDeletion {
  schema_version: 1 | 2;
  /** Made once and sent with every attempt. */
  request_id: string;
  user_id: string;
  phase: 'requesting' | 'server_confirmed';
  created_at: string;
  deletion_request_id?: string;
  /** Lets the app ask for the status when the account and its tokens are gone. Version 1 may lack it. */
  status_token?: string;
}

export const isRequestId = (text: string) =>
  /^ader_[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/.test(text);
export const isDeletionRequestId = (text: string) => /^adr_[0-9a-f]{32}$/.test(text);
export const isStatusToken = (text: string) => /^adst_v1_[0-9a-f]{64}$/.test(text);

export function ownsDeletionRecovery(markerUserId: string, accountUserId: string): boolean {
  return markerUserId !== '' && markerUserId === accountUserId;
}

/** The service has taken the request, and how far it has got can be asked without a session. */
export function canAskStatus({ phase, deletion_request_id, status_token }: PendingAccountDeletion): boolean {
  return (
    phase === 'server_confirmed' &&
    isDeletionRequestId(readText(deletion_request_id)) &&
    isStatusToken(readText(status_token))
  );
}

/**
 * A completed deletion ends its owner's session, so a confirmed one also goes on while nobody is signed in
 * (`accountUserId` empty). It never does while the phone is somebody else's.
 */
export function mayResumeDeletion(marker: PendingAccountDeletion, accountUserId: string): boolean {
  return accountUserId ? ownsDeletionRecovery(marker.user_id, accountUserId) : canAskStatus(marker);
}

export function normalizePendingAccountDeletion(value: unknown): PendingAccountDeletion | null {
  const record = readRecord(value);
  const schema_version = Number(readText(record.schema_version));
  const request_id = readText(record.request_id);
  const user_id = readText(record.user_id);
  const phase = readText(record.phase);
  const created_at = readText(record.created_at);
  const deletion_request_id = readText(record.deletion_request_id);
  const status_token = readText(record.status_token);
  const confirmed = phase === 'server_confirmed';

  if (schema_version !== 1 && schema_version !== 2) return null;
  if (phase !== 'requesting' && phase !== 'server_confirmed') return null;
  if (!isRequestId(request_id) || !user_id || !created_at) return null;
  if (deletion_request_id ? !isDeletionRequestId(deletion_request_id) : confirmed) return null;
  if (status_token ? !isStatusToken(status_token) : confirmed && schema_version === 2) return null;
  return {
    schema_version,
    request_id,
    user_id,
    phase,
    created_at,
    ...(deletion_request_id && { deletion_request_id }),
    ...(status_token && { status_token }),
  };
}

/** A damaged marker is an error and stays stored: dropping it would forget a deletion that was asked for. */
export async function readPendingAccountDeletion(): Promise<PendingAccountDeletion | null> {
  const text = await keyValueStore.get(PENDING_ACCOUNT_DELETION_KEY);
  if (!text) return null;
  const stored = parseJson(text);
  if (stored === undefined) throw new Error(MARKER_UNREADABLE);
  return requireMarker(stored);
}

export async function persistPendingAccountDeletion(marker: PendingAccountDeletion): Promise<void> {
  await keyValueStore.set(PENDING_ACCOUNT_DELETION_KEY, JSON.stringify(requireMarker(marker)));
}

export async function markPendingAccountDeletionConfirmed(confirmation: {
  pending: PendingAccountDeletion;
  deletionRequestId: string;
  statusToken: string;
}): Promise<PendingAccountDeletion> {
  const deletion_request_id = confirmation.deletionRequestId.trim();
  const status_token = confirmation.statusToken.trim();
  if (!isDeletionRequestId(deletion_request_id)) throw new Error('account_deletion_confirmation_id_missing');
  if (!isStatusToken(status_token)) throw new Error('account_deletion_status_token_invalid');

  const confirmed: PendingAccountDeletion = {
    ...confirmation.pending,
    schema_version: 2,
    phase: 'server_confirmed',
    deletion_request_id,
    status_token,
  };
  await persistPendingAccountDeletion(confirmed);
  return confirmed;
}

function requireMarker(value: unknown): PendingAccountDeletion {
  const marker = normalizePendingAccountDeletion(value);
  if (!marker) throw new Error(MARKER_INVALID);
  return marker;
}
