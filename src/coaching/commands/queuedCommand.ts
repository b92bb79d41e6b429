import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { readRecord } from '@/lib/read';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from './createCommandSlot';

interface QueuedCommandState<Command> {
  /** Waits to be sent again: show it, and lock the form meanwhile. */
  pending: Command | null;
  /** The slot has been read. Nothing can be submitted before. */
  ready: boolean;
  busy: boolean;
  /** How the last submission ended. */
  message: string;
}

/** One screen's view of one owner's place in a slot. */
export function createQueuedCommand<Command extends object, Reply, Scope extends string[]>(
  slot: CommandSlot<Command, Reply, Scope>,
  owner: string,
  ...scope: Scope
) {
  const store = createStore<QueuedCommandState<Command>>({
    pending: null,
    ready: false,
    busy: false,
    message: '',
  });
  let isOpen = false;

  const patch = (changes: Partial<QueuedCommandState<Command>>) => void (isOpen && store.patch(changes));

  async function readSlot() {
    try {
      patch({ pending: await slot.pending(owner, ...scope), ready: true });
      return true;
    } catch {
      return false;
    }
  }

  function open(): () => void {
    isOpen = true;
    void readSlot().then((isRead) => {
      if (!isRead) patch({ message: slot.texts.unread });
    });
    return () => void (isOpen = false);
  }

  /**
   * Pass the pending command when there is one, and a new one only when there is none. Gives the command that was
   * sent; null when it was refused, failed, or no longer concerns the screen.
   */
  async function submit(given: Command | (() => Promise<Command>)): Promise<Command | null> {
    const { busy, ready } = store.get();
    if (busy || !ready) return null;
    const isSameMember = watchMember();
    patch({ busy: true, message: '' });
    try {
      const { command, isEarlier } = await slot.deliver(owner, given, ...scope);
      if (!isOpen || !isSameMember()) return null;
      patch({ pending: null, message: isEarlier ? slot.texts.earlierSent : slot.texts.saved });
      return isEarlier ? null : command;
    } catch (error) {
      const { status } = readRecord(error);
      const refusal = slot.texts.refusals[Number(status)];
      patch({ message: refusal ?? failureText(error, slot.texts.unconfirmed) });
      if (!(await readSlot()) || slot.outdatedBy.includes(status)) patch({ ready: false });
      return null;
    } finally {
      patch({ busy: false });
    }
  }

  return { get: store.get, subscribe: store.subscribe, open, submit };
}
