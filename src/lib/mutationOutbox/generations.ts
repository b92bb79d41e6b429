import type { MutationOutboxSnapshot } from './storage/snapshot';

/** Clearing an outbox raises its user's generation, which voids whatever was begun under the old one. */
const generations = new Map<string, number>();

/** The user's generation; the first time in a run of the app it is taken from the stored outbox. */
export function ensureGeneration({ user_id, generation }: MutationOutboxSnapshot): number {
  if (!generations.has(user_id)) generations.set(user_id, generation);
  return generationForUser(user_id);
}

export function generationForUser(userId: string): number {
  return generations.get(userId) ?? 0;
}

export function raiseGeneration(userId: string): number {
  generations.set(userId, generationForUser(userId) + 1);
  return generationForUser(userId);
}

export function usersWithGeneration(): string[] {
  return [...generations.keys()];
}

/** Whether the snapshot's operations are those of an outbox that has been cleared since. */
export function isVoid({ user_id, generation, operations }: MutationOutboxSnapshot): boolean {
  return operations.length > 0 && generation !== (generations.get(user_id) ?? generation);
}
