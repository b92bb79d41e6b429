import { createStore } from '@/lib/createStore';
import { hasDecided } from '@/lib/api/hasDecided';
import { failureText } from '@/lib/failureText';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from '../commands/createCommandSlot';
import { forgetForm, type FormPlace } from '../commands/keptForms';

interface FormDeliveryState {
  isBusy: boolean;
  /** How the last attempt has ended. */
  message: string;
}

/** "outdated": the service has moved on, so what the form goes by has to be read again. */
type FormOutcome = 'saved' | 'outdated' | 'failed';

/**
 * A form's way to the service. It belongs to the screen and not to the panel with the form, which may be closed or out
 * of view when the answer comes.
 */
export function createFormDelivery<Command extends object>(
  slot: CommandSlot<Command>,
  owner: string,
  place: FormPlace,
) {
  const store = createStore<FormDeliveryState>({ isBusy: false, message: '' });

  function recall() {
    slot.pending(owner).catch((error: unknown) => {
      store.patch({ message: failureText(error, slot.texts.unreadable) });
    });
  }

  /** The member is done with the form, which ends what was entered. */
  function close() {
    // Should the service refuse it, it is still there to be put right.
    if (store.get().isBusy) return;
    forgetForm(place);
    store.patch({ message: '' });
  }

  /** Sends what waits. Only when nothing does, a new command is made. */
  async function send(make: () => Promise<Command>): Promise<FormOutcome> {
    if (store.get().isBusy) return 'failed';
    const isSameMember = watchMember();
    store.patch({ isBusy: true, message: '' });
    try {
      const { isEarlier } = await slot.deliver(owner, slot.waiting(owner) ?? make);
      if (!isSameMember()) return 'failed';
      store.patch({ message: isEarlier ? slot.texts.earlierSent : slot.texts.saved });
      if (isEarlier) return 'outdated';
      forgetForm(place);
      return 'saved';
    } catch (error) {
      store.patch({ message: failureText(error, 'Повторите отправку.') });
      return hasDecided(error) && !slot.waiting(owner) ? 'outdated' : 'failed';
    } finally {
      store.patch({ isBusy: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    recall,
    close,
    send,
    say: (message: string) => store.patch({ message }),
  };
}
