import { hasDecided } from '@/lib/api/hasDecided';
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from './createCommandSlot';

interface QueuedCommandState {
  busy: boolean;
  /** How the last submission ended. */
  message: string;
  /** What the screen shows is no longer true: nothing can be submitted before it is opened again. */
  isOutdated: boolean;
}

/** One screen's way to send to one owner's place in a slot. */
export function createQueuedCommand<Command extends object, Reply, Scope extends string[]>(
  slot: CommandSlot<Command, Reply, Scope>,
  owner: string,
  ...scope: Scope
) {
  const store = createStore<QueuedCommandState>({ busy: false, message: '', isOutdated: false });
  let isOpen = false;

  const patch = (changes: Partial<QueuedCommandState>) => void (isOpen && store.patch(changes));

  function open(): () => void {
    isOpen = true;
    slot.pending(owner, ...scope).catch(() => {
      patch({ message: 'Не удалось прочитать незавершённый запрос. Откройте экран заново.' });
    });
    return () => void (isOpen = false);
  }

  /**
   * Pass the waiting command when there is one, and a new one only when there is none. Gives the command that was
   * sent; null when it was refused, failed, or no longer concerns the screen. `whenSaved` is called even then.
   */
  async function submit(
    given: Command | (() => Promise<Command>),
    whenSaved?: () => void,
  ): Promise<Command | null> {
    const { busy, isOutdated } = store.get();
    if (busy || isOutdated || slot.waiting(owner, ...scope) === undefined) return null;
    const isSameMember = watchMember();
    patch({ busy: true, message: '' });
    try {
      const { command, isEarlier } = await slot.deliver(owner, given, ...scope);
      if (!isSameMember()) return null;
      if (!isEarlier) whenSaved?.();
      if (!isOpen) return null;
      patch({ message: isEarlier ? slot.texts.earlierSent : slot.texts.saved });
      return isEarlier ? null : command;
    } catch (error) {
      const status = hasDecided(error) && readRecord(error).status;
      const refusal = slot.texts.refusals[Number(status)];
      patch({
        message: refusal ?? failureText(error, 'Результат не подтверждён. Повторите проверку.'),
        isOutdated: slot.outdatedBy.includes(status),
      });
      return null;
    } finally {
      patch({ busy: false });
    }
  }

  return { get: store.get, subscribe: store.subscribe, open, submit };
}
