/**
 * While a change is in the outbox, screens lay it over the kept list or plan. So the kept copy must have it on the
 * disk before it leaves: an app killed in between, and started without a connection, would show neither.
 */
import { errorFields, log } from '../log';
import type { MutationOperation } from './operation';

/** May hear of the same change twice, when the app was killed before the change had left. */
type Keeper = (operation: MutationOperation, response: unknown) => unknown;

const keepers = new Set<Keeper>();

export function beforeConfirmedChangeLeaves(keeper: Keeper): () => void {
  keepers.add(keeper);
  return () => void keepers.delete(keeper);
}

/** Never fails: the service has the change, and a full disk must not hold up those behind it. */
export async function keepConfirmedChange(operation: MutationOperation, response?: unknown) {
  const keep = async (keeper: Keeper) => keeper(operation, response);
  const report = (error: unknown) => log.warn('A confirmed change was not kept', errorFields(error));
  await Promise.all([...keepers].map((keeper) => keep(keeper).catch(report)));
}
