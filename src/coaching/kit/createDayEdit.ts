import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from '../commands/createCommandSlot';
import { createDayCard } from './createDayCard';

interface DayEditRules<Value, Command extends object, Scope extends string[]> {
  owner: string;
  slot: CommandSlot<Command, unknown, Scope>;
  scope: Scope;
  read: () => Promise<Value>;
  wordFailure: (error: unknown) => string;
}

/** A card with something to change, and the change that waits for an answer: show that one, and lock the form. */
export function createDayEdit<Value, Command extends object, Scope extends string[]>({
  owner,
  slot,
  scope,
  read,
  wordFailure,
}: DayEditRules<Value, Command, Scope>) {
  const busy = createStore(false);
  const card = createDayCard(
    // First, since what waits on the phone can be shown without a connection.
    () => slot.pending(owner, ...scope).then(read),
    wordFailure,
  );
  const pending = () => slot.waiting(owner, ...scope) ?? null;

  /** Sends the pending change, or a new one when there is none. True once the service has confirmed it. */
  async function save(command: Command): Promise<boolean> {
    if (busy.get()) return false;
    const isSameMember = watchMember();
    busy.set(true);
    card.news.patch({ message: '' });
    try {
      const { isEarlier } = await slot.deliver(owner, command, ...scope);
      if (!isSameMember()) return false;
      await card.load(isEarlier ? slot.texts.earlierSent : slot.texts.saved);
      return !isEarlier;
    } catch (error) {
      card.news.patch({
        message: failureText(error, 'Повторите сохранение.'),
        // Refused for good, so what was changed is no longer as shown.
        isOutdated: !pending(),
      });
      return false;
    } finally {
      busy.set(false);
    }
  }

  return { card, busy, save, pending, subscribe: slot.subscribe };
}

export type DayEdit<Value, Command extends object> = ReturnType<
  typeof createDayEdit<Value, Command, string[]>
>;
