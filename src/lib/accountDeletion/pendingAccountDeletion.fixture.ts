import type { PendingAccountDeletion } from './pendingAccountDeletion';

/** As the membership area writes it for the local service's "solo". */
export const requestingMarker: PendingAccountDeletion = {
  schema_version: 2,
  request_id: 'ader_7c9e6679-7425-40de-944b-e07fc1f90ae7',
  user_id: 'usr_solo',
  phase: 'requesting',
  created_at: '2026-03-11T06:30:00.000Z',
};

/** Well formed, but unknown to the service. */
export const confirmedMarker: PendingAccountDeletion = {
  ...requestingMarker,
  phase: 'server_confirmed',
  deletion_request_id: `adr_${'a'.repeat(32)}`,
  status_token: `adst_v1_${'b'.repeat(64)}`,
};
