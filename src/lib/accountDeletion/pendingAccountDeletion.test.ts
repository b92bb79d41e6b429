/*
 * Writes raw text into the in-memory store and reads it back as a marker, to pin down what is
 * repaired, what is refused and what stays stored.
 */
import { disk } from '@/platform/keyValueStore.memory';
import { PENDING_ACCOUNT_DELETION_KEY as KEY, readPendingAccountDeletion } from './pendingAccountDeletion';
import { confirmedMarker, requestingMarker } from './pendingAccountDeletion.fixture';

function readStored(text: string) {
  // Bypasses the persisting function, which would refuse a malformed marker before it was stored.
  disk.entries.set(KEY, text);
  return readPendingAccountDeletion();
}

test('a stored marker is read trimmed, without foreign or empty fields', async () => {
  const stored = {
    ...requestingMarker,
    schema_version: '2',
    user_id: ' usr_solo ',
    status_token: '',
    note: 1,
  };
  // Strict equality also rejects keys set to undefined, so the empty token has to be left out
  // altogether.
  expect(await readStored(JSON.stringify(stored))).toStrictEqual(requestingMarker);
});

test.each([
  ['an unknown version', { schema_version: 3 }],
  ['a request id in capitals', { request_id: requestingMarker.request_id.toUpperCase() }],
  ['no user', { user_id: ' ' }],
  ['no time', { created_at: undefined }],
  ['an unknown phase', { phase: 'done' }],
  ['a confirmation without its id', { deletion_request_id: '' }],
  ['a confirmation without its token', { status_token: undefined }],
  ['a malformed token, even in version 1', { schema_version: 1, status_token: 'adst_v1_b' }],
])('a marker with %s is refused', async (_, fields) => {
  // Stringifying drops undefined fields, so those rows test a missing key.
  const text = JSON.stringify({ ...confirmedMarker, ...fields });
  await expect(readStored(text)).rejects.toThrow('account_deletion_marker_invalid');
});

test('a marker that is no JSON is reported and kept', async () => {
  await expect(readStored('{"schema')).rejects.toThrow('account_deletion_marker_unreadable');
  // The damaged text has to survive the failed read unchanged.
  expect(disk.entries.get(KEY)).toBe('{"schema');
});
