/*
 * Builds, sends and stores the commands that change a member's consent. Reading first moves a
 * command left under the older key to the current one, so that it is found as waiting. Every call
 * of accessCommand makes a new request_id, so a repeat must reuse the stored command.
 */
import type { DataAccessCommand, DataAccessConsent } from '@/coaching/clients/createDataClient';
import { createCommandSlot } from '@/coaching/commands/createCommandSlot';
import { createDayEdit } from '@/coaching/kit/createDayEdit';
import { coachingData } from '@/coaching/transport/coachingClients';
import { crypto } from '@/platform/crypto';
import { keyValueStore } from '@/platform/keyValueStore';

const KEY = 'coaching.access.';
const OLDER_KEY = 'coaching.profile-consent.';

export const accessDelivery = createCommandSlot<DataAccessCommand, DataAccessConsent>({
  key: KEY,
  finalStatuses: [400, 401, 403, 409, 422],
  send: (command) => coachingData.consent(command),
  texts: { saved: 'Разрешения сохранены.' },
});

/** Earlier versions kept the waiting command elsewhere. */
async function adoptOlderCommand(owner: string) {
  const older = await keyValueStore.get(OLDER_KEY + owner);
  if (!older) return;
  // A command already under the current key wins, and the older one is then just removed.
  if (!(await keyValueStore.get(KEY + owner))) await keyValueStore.set(KEY + owner, older);
  // Removal comes last: if the work stops after the copy, the next read finds the key taken and
  // only cleans up.
  await keyValueStore.remove(OLDER_KEY + owner);
}

export const createAccessConsent = (owner: string) =>
  createDayEdit({
    owner,
    slot: accessDelivery,
    scope: [],
    async read() {
      await adoptOlderCommand(owner);
      return coachingData.consent();
    },
    recordIn: (consent) => consent,
    wordFailure: () => 'Не удалось загрузить разрешения.',
  });

/** Null while no trainer is linked. */
export const accessCommand = (
  { link, revision, document_version }: DataAccessConsent,
  scopes: string[],
): DataAccessCommand | null =>
  link && {
    request_id: crypto.randomUuid(),
    link_id: link.link_id,
    base_revision: revision,
    action: scopes.length > 0 ? 'grant' : 'revoke',
    scopes,
    document_version,
  };
