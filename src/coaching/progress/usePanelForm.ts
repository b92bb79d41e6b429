import { useEffect, useState, useSyncExternalStore } from 'react';
import { useProgressPanels } from '@/ui/ProgressWorkspace';
import type { CommandSlot } from '../commands/createCommandSlot';
import { useKeptForm } from '../commands/useKeptForm';
import { createFormDelivery } from './createFormDelivery';

/**
 * A form in one of the workspace's panels. Call it outside of the panel: that one's content goes whenever the screen
 * is out of view, and what was entered stays until the member closes the panel.
 */
export function usePanelForm<Command extends object, Form extends object>(
  panel: string,
  slot: CommandSlot<Command>,
  owner: string,
  initial: Form,
) {
  const [place] = useState({ owner, object: `${panel} panel`, revision: 0 });
  const [delivery] = useState(() => createFormDelivery(slot, owner, place));
  const state = useSyncExternalStore(delivery.subscribe, delivery.get);
  const isOpen = useProgressPanels().active === panel;
  useEffect(() => (isOpen ? delivery.open() : undefined), [isOpen, delivery]);
  const { form, change } = useKeptForm(place, initial);
  /** What the last attempt has ended with is put right by now. */
  const enter: typeof change = (changes) => {
    delivery.say('');
    change(changes);
  };
  return { ...state, form, change: enter, send: delivery.send, say: delivery.say };
}
