import { createStore } from '@/lib/createStore';
import { failureText, isRefusal } from '@/lib/failureText';
import { watchMember } from '@/lib/session/memberTurn';
import type { CommandSlot } from '../commands/createCommandSlot';
import { forgetForm, type FormPlace } from '../commands/keptForms';

interface FormDeliveryState<Command> {
  /** Waits for an answer: show it, lock the form and offer to send it again. */
  pending: Command | null;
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
  const store = createStore<FormDeliveryState<Command>>({ pending: null, isBusy: false, message: '' });

  async function readSlot() {
    try {
      const pending = await slot.pending(owner);
      if (!store.get().isBusy) store.patch({ pending });
    } catch (error) {
      store.patch({ message: failureText(error, slot.texts.unreadable) });
    }
  }

  /** For as long as the member keeps the form open. Closing it ends what was entered. */
  function open(): () => void {
    void readSlot();
    return () => {
      // Should the service refuse it, it is still there to be put right.
      if (store.get().isBusy) return;
      forgetForm(place);
      store.patch({ message: '' });
    };
  }

  /** Sends what waits. Only when nothing does, a new command is made. */
  async function send(make: () => Promise<Command>): Promise<FormOutcome> {
    const { isBusy, pending } = store.get();
    if (isBusy) return 'failed';
    const isSameMember = watchMember();
    store.patch({ isBusy: true, message: '' });
    try {
      const { isEarlier } = await slot.deliver(owner, pending ?? make);
      if (!isSameMember()) return 'failed';
      store.patch({ pending: null, message: isEarlier ? slot.texts.earlierSent : slot.texts.saved });
      if (isEarlier) return 'outdated';
      forgetForm(place);
      return 'saved';
    } catch (error) {
      const left = await slot.pending(owner).catch(() => null);
      store.patch({ pending: left, message: failureText(error, 'Повторите отправку.') });
      return isRefusal(error) && !left ? 'outdated' : 'failed';
    } finally {
      store.patch({ isBusy: false });
    }
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    open,
    send,
    say: (message: string) => store.patch({ message }),
  };
}
