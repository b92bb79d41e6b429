import { useEffect, useMemo, useSyncExternalStore } from 'react';
import type { CommandSlot } from './createCommandSlot';
import { createQueuedCommand } from './queuedCommand';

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
  const state = useSyncExternalStore(queued.subscribe, queued.get);
  return { ...state, submit: queued.submit };
}
