import type { DataAccessConsent } from '@/coaching/clients/createDataClient';
import type { CoachingRole } from '@/coaching/mode/coachingRole';
import { coachingData } from '@/coaching/transport/coachingClients';
import { readCoaching, type RoleCommand } from '@/coaching/transport/ownCoaching';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { watchMember } from '@/lib/session/memberTurn';
import { crypto } from '@/platform/crypto';
import { roleDelivery } from '../role/roleDelivery';

export interface ConnectionState {
  /** Null until all is read. */
  role: CoachingRole | null;
  consent: DataAccessConsent | null;
  /** A change of the member's role that waits, perhaps another than this card's. */
  pending: RoleCommand | null;
  busy: boolean;
  message: string;
  isConnected: boolean;
}

/** What the member has typed and chosen. */
interface ConnectionChoice {
  code: string;
  scopes: string[];
  isAccepted: boolean;
}

const FINISH_EARLIER = 'Завершите предыдущее действие в тренерской или в исходной карточке.';

/** The step from a trainer's offer to their coaching, as one card shows it. */
export function createConnection(owner: string, trainerId: string) {
  const store = createStore<ConnectionState>({
    role: null,
    consent: null,
    pending: null,
    busy: false,
    message: '',
    isConnected: false,
  });
  const loads = createNewestRun();

  const isOwn = ({ action, connect_access }: RoleCommand) =>
    action === 'connect' && connect_access?.expected_trainer_id === trainerId;

  async function load() {
    const { isCurrent } = loads.begin();
    try {
      const [role, consent, pending] = await Promise.all([
        readCoaching(owner),
        coachingData.consent(),
        roleDelivery.pending(owner),
      ]);
      if (isCurrent()) store.patch({ role, consent, pending, message: '' });
    } catch (error) {
      if (isCurrent()) store.patch({ message: failureText(error, 'Не удалось проверить подключение.') });
    }
  }

  /** The command to send. Fails when another one waits than the member sees here. */
  async function commandFor({ code, scopes }: ConnectionChoice): Promise<RoleCommand | null> {
    const { role, consent, pending: shown } = store.get();
    // Another card or the role panel may have left one since, and that would go out in place of a new one.
    const waiting = await roleDelivery.pending(owner);
    store.patch({ pending: waiting });
    if (waiting) {
      if (waiting.request_id !== shown?.request_id || !isOwn(waiting)) throw new Error(FINISH_EARLIER);
      return waiting;
    }
    if (shown || !role || !consent) return null;
    return {
      request_id: crypto.randomUuid(),
      base_revision: role.revision,
      action: 'connect',
      code: code.trim(),
      consent_version: role.consent_version,
      connect_access: {
        expected_trainer_id: trainerId,
        document_version: consent.document_version,
        scopes,
      },
    };
  }

  /** Whether the service has confirmed a change of the role. */
  async function connect(choice: ConnectionChoice): Promise<boolean> {
    const { role, consent, pending, busy } = store.get();
    const isFilledIn = choice.isAccepted && !!choice.code.trim();
    if (busy || !role || !consent || !(pending || isFilledIn)) return false;
    const isSameMember = watchMember();
    loads.cancel();
    store.patch({ busy: true, message: '' });
    try {
      const command = await commandFor(choice);
      if (!command) {
        // Somebody else has seen to the one that waited: what it has changed decides what can be done here.
        await load();
        return false;
      }
      const { reply } = await roleDelivery.deliver(owner, command);
      if (!isSameMember()) return false;
      store.patch({ pending: null, role: reply, isConnected: reply.trainer_id === trainerId });
      return true;
    } catch (error) {
      const message = failureText(error, 'Повторите подключение.');
      const waiting = await roleDelivery.pending(owner).catch(() => store.get().pending);
      if (isSameMember()) store.patch({ message, pending: waiting });
      return false;
    } finally {
      store.patch({ busy: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    load: () => void load(),
    connect,
    /** The card is gone. */
    close: loads.cancel,
  };
}
