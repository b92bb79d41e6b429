import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from '../commands/createCommandSlot';
import { createDayCard } from './createDayCard';

interface DayEditRules<Value, Command extends object, Reply, Scope extends string[]> {
  owner: string;
  slot: CommandSlot<Command, Reply, Scope>;
  scope: Scope;
  read: () => Promise<Value>;
  /** Where the service answers a change with what holds after it. It is read again otherwise. */
  recordIn?: (reply: Reply) => Value;
  wordFailure: (error: unknown) => string;
}

/** A card with something to change, and the change that waits for an answer: show that one, and lock the form. */
export function createDayEdit<Value, Command extends object, Reply, Scope extends string[]>({
  owner,
  slot,
  scope,
  read,
  recordIn,
  wordFailure,
}: DayEditRules<Value, Command, Reply, Scope>) {
  const busy = createStore(false);
  const readBoth = () =>
    read().then((record) => slot.pending(owner, ...scope).then((pending) => ({ record, pending })));
  const card = createDayCard(readBoth, wordFailure);

  function showPending(pending: Command | null) {
    const { value } = card.get();
    card.patch({ value: value && { ...value, pending } });
  }

  /** Sends the pending change, or a new one when there is none. True once the service has confirmed it. */
  async function save(command: Command): Promise<boolean> {
    if (busy.get()) return false;
    const isSameMember = watchMember();
    busy.set(true);
    card.patch({ message: '' });
    try {
      const { isEarlier, reply } = await slot.deliver(owner, command, ...scope);
      if (!isSameMember()) return false;
      showPending(null);
      await card.load(
        isEarlier ? slot.texts.earlierSent : slot.texts.saved,
        recordIn && { record: recordIn(reply), pending: null },
      );
      return !isEarlier;
    } catch (error) {
      const pending = await slot.pending(owner, ...scope).catch(() => command);
      showPending(pending);
      card.patch({
        message: failureText(error, 'Повторите сохранение.'),
        // Refused for good, so what was changed is no longer as shown.
        isOutdated: !pending,
      });
      return false;
    } finally {
      busy.set(false);
    }
  }

  return { card, busy, save };
}

export type DayEdit<Value, Command extends object> = ReturnType<
  typeof createDayEdit<Value, Command, unknown, string[]>
>;
