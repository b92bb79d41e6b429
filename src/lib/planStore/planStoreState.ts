import type { PlanPayload } from './planPayload';
import { snapshotHardExpired, type PlanSnapshotMetadata } from './planSnapshotMetadata';

type PlanStoreStatus = 'empty' | 'refreshing' | 'ready_cached' | 'incompatible' | 'error';

interface StateFields {
  status: PlanStoreStatus;
  /** The disk has been consulted for this scope, or the scope has been set since. */
  hydrated: boolean;
  /** A machine code, or empty. Beside a plan it is only a note: the plan may be drawn. */
  error: string;
}

export type StateWithPlan = StateFields & { plan: PlanPayload; metadata: PlanSnapshotMetadata };
type StateWithoutPlan = StateFields & { plan: null; metadata: null };

/** Testing `plan` narrows `metadata` too. */
export type PlanStoreState = StateWithPlan | StateWithoutPlan;

export interface PlanRefreshResult {
  outcome:
    'skipped_fresh' | 'fresh' | 'not_modified' | 'not_found' | 'unauthorized' | 'incompatible' | 'error';
  state: PlanStoreState;
}

export function emptyState(hydrated = true): PlanStoreState {
  return { status: 'empty', hydrated, plan: null, metadata: null, error: '' };
}

export function stateWithoutPlan(status: 'empty' | 'incompatible' | 'error', error: string): PlanStoreState {
  return { status, hydrated: true, plan: null, metadata: null, error };
}

export function hardExpiredState(): PlanStoreState {
  return stateWithoutPlan('incompatible', 'plan_snapshot_hard_expired');
}

export function readyState(plan: PlanPayload, metadata: PlanSnapshotMetadata, error = ''): StateWithPlan {
  return { status: 'ready_cached', hydrated: true, plan, metadata, error };
}

export function holdsExpiredPlan({ metadata }: PlanStoreState): boolean {
  return metadata !== null && snapshotHardExpired(metadata);
}
