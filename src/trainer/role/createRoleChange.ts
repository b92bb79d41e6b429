import type { CoachingRole } from '@/coaching/mode/coachingRole';
import type { RoleCommand } from '@/coaching/transport/ownCoaching';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import { roleDelivery } from './roleDelivery';

/** The service knows the member's role otherwise than the screen. */
const OUTDATED: unknown[] = [401, 403, 409];

interface RoleChangeState {
  /** Has had no answer yet. Nothing else can be sent before. */
  pending: RoleCommand | null;
  /** What waits is known. */
  isReady: boolean;
  isBusy: boolean;
  /** How the last change has ended. */
  message: string;
}

interface Host {
  onSaved: (role: CoachingRole) => void;
  onRefresh: () => void;
}

export function createRoleChange(owner: string, { onSaved, onRefresh }: Host) {
  const store = createStore<RoleChangeState>({ pending: null, isReady: false, isBusy: false, message: '' });
  let isOpen = false;

  const patch = (changes: Partial<RoleChangeState>) => void (isOpen && store.patch(changes));

  function open(): () => void {
    isOpen = true;
    roleDelivery.pending(owner).then(
      (pending) => patch({ pending, isReady: true }),
      () => patch({ message: 'Не удалось проверить предыдущее действие. Переоткройте раздел.' }),
    );
    return () => void (isOpen = false);
  }

  /** The command to send. None if another screen has left one since this one was opened: that comes first. */
  async function choose(build: (() => RoleCommand) | null): Promise<RoleCommand | null> {
    const { pending } = store.get();
    if (pending || !build) return pending;
    const left = await roleDelivery.pending(owner);
    if (!left) return build();
    patch({ pending: left, message: roleDelivery.texts.conflict });
    return null;
  }

  /** Sends what waits, and a new command only when nothing does. True once the service has confirmed it. */
  async function confirm(build: (() => RoleCommand) | null): Promise<boolean> {
    const { isBusy, isReady } = store.get();
    if (isBusy || !isReady) return false;
    const isSameMember = watchMember();
    patch({ isBusy: true, message: '' });
    try {
      const command = await choose(build);
      if (!command) return false;
      const { reply } = await roleDelivery.deliver(owner, command);
      if (!isOpen || !isSameMember()) return false;
      patch({ pending: null, message: roleDelivery.texts.saved });
      onSaved(reply);
      return true;
    } catch (error) {
      if (!isOpen) return false;
      patch({ message: failureText(error, 'Повторите то же действие.') });
      await roleDelivery.pending(owner).then(
        (pending) => patch({ pending }),
        () => {},
      );
      if (OUTDATED.includes(readRecord(error).status)) onRefresh();
      return false;
    } finally {
      patch({ isBusy: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    open,
    confirm,
    clearMessage: () => patch({ message: '' }),
  };
}
