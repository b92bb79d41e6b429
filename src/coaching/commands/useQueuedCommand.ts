import { useEffect, useMemo, useSyncExternalStore } from 'react';
import type { CommandSlot } from './createCommandSlot';
import { createQueuedCommand } from './queuedCommand';

/** What waits in the owner's place of a slot, wherever it was sent from. Undefined until that place has been read. */
export const useWaiting = <Command extends object, Scope extends string[] = []>(
  owner: string,
  slot: Pick<CommandSlot<Command, unknown, Scope>, 'waiting' | 'subscribe'>,
  ...scope: Scope
) => useSyncExternalStore(slot.subscribe, () => slot.waiting(owner, ...scope));

/** What waits in the owner's slot, and the way to send it. The scope is the slot's own: a ward, a day. */
export function useQueuedCommand<Command extends object, Reply, Scope extends string[] = []>(
  owner: string,
  slot: CommandSlot<Command, Reply, Scope>,
  ...scope: Scope
) {
  const place = JSON.stringify(scope);
  const queued = useMemo(
    () => createQueuedCommand(slot, owner, ...(JSON.parse(place) as Scope)),
    [slot, owner, place],
  );
  useEffect(() => queued.open(), [queued]);
  const { isOutdated, ...state } = useSyncExternalStore(queued.subscribe, queued.get);
  const waiting = useWaiting(owner, slot, ...scope);
  return {
    ...state,
    /** Waits to be sent again: show it, and lock the form meanwhile. */
    pending: waiting ?? null,
    /** Nothing can be submitted before. */
    ready: waiting !== undefined && !isOutdated,
    submit: queued.submit,
  };
}
