/**
 * Screens draw the service's data with the outbox laid over it. All of this folder is pure, so a change leaves the
 * screen by itself once its operation is gone. An ended operation is flagged as a problem and never shown as done.
 */
import { readText } from '../../read';
import type { MutationKind } from '../mutationKinds';
import { effectsOf, hasEnded, oldestFirst, type MutationOperation, type MutationStatus } from '../operation';
import type { OptimisticEffect } from '../optimisticEffect';

/** Absent while a screen has not read its outbox yet. */
export type Operations = readonly MutationOperation[] | null | undefined;

/** The operations that touch each entity key, oldest first. */
type MutationProjectionIndex = Map<string, MutationOperation[]>;

export interface MutationMarker {
  pending: boolean;
  problem: boolean;
  operation_ids: string[];
  statuses: MutationStatus[];
}

export interface MutationProjectionState extends MutationMarker {
  kinds: MutationKind[];
  latest_effect: OptimisticEffect | null;
}

const entityKeyOf = (effect: OptimisticEffect) => readText(effect.entity_key);
const distinct = <Value>(values: Value[]) => [...new Set(values)];

/** An effect without an entity key counts nowhere. */
export function mutationOptimisticEffects(operation: MutationOperation): OptimisticEffect[] {
  return effectsOf(operation).filter(entityKeyOf);
}

export function effectsNamed<Name extends OptimisticEffect['effect']>(
  operation: MutationOperation,
  name: Name,
) {
  return mutationOptimisticEffects(operation).filter(
    (effect): effect is Extract<OptimisticEffect, { effect: Name }> => effect.effect === name,
  );
}

export function activeMutationOperations(operations: Operations): MutationOperation[] {
  return (operations ?? []).filter((operation) => !hasEnded(operation));
}

export function pendingMutationCount(operations: Operations): number {
  return activeMutationOperations(operations).length;
}

export function inOrderMade(operations: Operations): MutationOperation[] {
  return [...(operations ?? [])].sort(oldestFirst);
}

export function buildMutationProjectionIndex(operations: Operations): MutationProjectionIndex {
  const index: MutationProjectionIndex = new Map();
  for (const operation of inOrderMade(operations)) {
    for (const key of distinct(mutationOptimisticEffects(operation).map(entityKeyOf))) {
      index.set(key, [...(index.get(key) ?? []), operation]);
    }
  }
  return index;
}

/** What the operations say of the thing they touch, added to what an earlier projection has said. */
export function markerOf(operations: MutationOperation[], earlier?: Partial<MutationMarker>): MutationMarker {
  return {
    pending: Boolean(earlier?.pending) || !operations.every(hasEnded),
    problem: Boolean(earlier?.problem) || operations.some(hasEnded),
    operation_ids: distinct([...(earlier?.operation_ids ?? []), ...operations.map(({ op_id }) => op_id)]),
    statuses: distinct([...(earlier?.statuses ?? []), ...operations.map(({ status }) => status)]),
  };
}

export function lastEffectOn<Effect extends OptimisticEffect>(key: string, effects: Effect[]): Effect | null {
  return effects.findLast((effect) => entityKeyOf(effect) === key) ?? null;
}

/** For many entities, build the index once and pass it. */
export function mutationProjectionStateForEntity(
  entityKey: string,
  source: Operations | MutationProjectionIndex,
): MutationProjectionState {
  const key = readText(entityKey);
  const operations = (source instanceof Map ? source : buildMutationProjectionIndex(source)).get(key) ?? [];
  return {
    ...markerOf(operations),
    kinds: distinct(operations.map(({ kind }) => kind)),
    latest_effect: lastEffectOn(key, operations.flatMap(mutationOptimisticEffects)),
  };
}

export function projectEntityPendingState<Value>(
  value: Value,
  entityKey: string,
  source: Operations | MutationProjectionIndex,
) {
  return { value, mutation_outbox: mutationProjectionStateForEntity(entityKey, source) };
}
