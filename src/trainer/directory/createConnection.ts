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
      const reads = [readCoaching(owner), coachingData.consent(), roleDelivery.pending(owner)] as const;
      const [role, consent] = await Promise.all(reads);
      if (isCurrent()) store.patch({ role, consent, message: '' });
    } catch (error) {
      if (isCurrent()) store.patch({ message: failureText(error, 'Не удалось проверить подключение.') });
    }
  }

  const newCommand = (
    { code, scopes }: ConnectionChoice,
    role: CoachingRole,
    consent: DataAccessConsent,
  ): RoleCommand => ({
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
  });

  /** Whether the service has confirmed a change of the role. */
  async function connect(choice: ConnectionChoice): Promise<boolean> {
    const { role, consent, busy } = store.get();
    const waiting = roleDelivery.waiting(owner);
    const isFilledIn = choice.isAccepted && !!choice.code.trim();
    if (busy || !role || !consent || !(waiting || isFilledIn)) return false;
    // Another card or the role panel has left it, and it would go out in place of a new one.
    if (waiting && !isOwn(waiting)) {
      store.patch({ message: FINISH_EARLIER });
      return false;
    }
    const isSameMember = watchMember();
    loads.cancel();
    store.patch({ busy: true, message: '' });
    try {
      const { reply } = await roleDelivery.deliver(owner, waiting ?? newCommand(choice, role, consent));
      if (!isSameMember()) return false;
      store.patch({ role: reply, isConnected: reply.trainer_id === trainerId });
      return true;
    } catch (error) {
      if (isSameMember()) store.patch({ message: failureText(error, 'Повторите подключение.') });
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
    /** For as long as the card exists. */
    open(): () => void {
      void load();
      let waited = roleDelivery.waiting(owner);
      const stop = roleDelivery.subscribe(() => {
        const waits = roleDelivery.waiting(owner);
        // It has been seen to elsewhere: what it has changed decides what can be done here.
        if (waited && !waits && !store.get().busy) void load();
        waited = waits;
      });
      return () => {
        stop();
        loads.cancel();
      };
    },
  };
}
