import { clock, DAY_MS, MINUTE_MS } from '../clock';
import { readText } from '../read';
import { planWeekKey, type PlanPayload } from './planPayload';
import type { PlanScope } from './planStoreQuery';

export const PLAN_STORE_SCHEMA_VERSION = 1;

const MAX_PLAN_AGE_MS = DAY_MS;
const TOLERATED_CLOCK_SKEW_MS = 5 * MINUTE_MS;

export type PlanSource =
  'snapshot_endpoint' | 'legacy_plan' | 'persisted' | 'mutation_receipt' | 'snapshot_miss';

/** What is known about a held plan. Revisions are decimal texts, empty when unknown; times are epoch ms. */
export interface PlanSnapshotMetadata extends PlanScope {
  schemaVersion: typeof PLAN_STORE_SCHEMA_VERSION;
  payloadSchemaVersion: string;
  /** 1 when the service has declared that this plan may be changed. */
  mutationContractVersion: 0 | 1;
  snapshotRevision: string;
  dependencyRevision: string;
  /** The revision that the plan reflects, and so the base of the next change. */
  personalRevision: string;
  /** A revision known to exist at the service that the plan does not reflect yet. */
  minimumPersonalRevision: string;
  snapshotId: string;
  effectiveWeekIndex: number | null;
  weekKey: string;
  etag: string;
  generatedAt: number;
  storedAt: number;
  /** When the service last confirmed the plan; 0 forces the next refresh. */
  validatedAt: number;
  source: PlanSource;
}

export type SnapshotResponse = Pick<Response, 'headers'>;

export function safeRevision(value: unknown): number | null {
  const revision = typeof value === 'number' || /^(0|[1-9]\d*)$/.test(readText(value)) ? Number(value) : NaN;
  return Number.isSafeInteger(revision) && revision >= 0 ? revision : null;
}

/** Whether `value` reaches the revision `floor`. Anything does when there is no floor; no revision reaches one. */
export function reachesRevision(value: unknown, floor: unknown): boolean {
  return (safeRevision(value) ?? -1) >= (safeRevision(floor) ?? -1);
}

export function mutationContractVersion(value: unknown): 0 | 1 {
  return safeRevision(value) === 1 ? 1 : 0;
}

export function headerText(response: SnapshotResponse | null | undefined, name: string): string {
  return readText(response?.headers.get(name));
}

export function answeredPersonalRevision(response: SnapshotResponse | null | undefined): string {
  return headerText(response, 'X-Plan-Personal-Revision');
}

interface PlanArrival {
  plan: PlanPayload;
  source: PlanSource;
  previous?: PlanSnapshotMetadata | null;
  response?: SnapshotResponse | null;
  now?: number;
}

export function metadataForPlan(
  scope: PlanScope,
  { plan, source, previous, response, now = clock.now() }: PlanArrival,
): PlanSnapshotMetadata {
  const header = (name: string) => headerText(response, name);
  // A 304 repeats only some headers. A plan from anywhere else owes nothing to the one it replaces.
  const inherited = source === 'snapshot_endpoint' ? previous : null;
  const declaredSchema =
    plan.schema_version || plan.response_schema_version || plan.contract_version || plan.version || '';
  const minimum = previous?.minimumPersonalRevision ?? '';
  const minimumReached =
    source === 'snapshot_endpoint' &&
    safeRevision(minimum) !== null &&
    reachesRevision(answeredPersonalRevision(response), minimum);
  const generatedAt = Date.parse(header('X-Plan-Generated-At'));

  return {
    schemaVersion: PLAN_STORE_SCHEMA_VERSION,
    payloadSchemaVersion:
      header('X-Plan-Snapshot-Schema-Version') ||
      readText(declaredSchema) ||
      (previous?.payloadSchemaVersion ?? ''),
    mutationContractVersion: mutationContractVersion(
      response ? header('X-Plan-Mutation-Contract-Version') : inherited?.mutationContractVersion,
    ),
    snapshotRevision: header('X-Plan-Snapshot-Revision') || (inherited?.snapshotRevision ?? ''),
    dependencyRevision: header('X-Plan-Dependency-Revision') || (inherited?.dependencyRevision ?? ''),
    personalRevision: answeredPersonalRevision(response) || (inherited?.personalRevision ?? ''),
    minimumPersonalRevision: minimumReached ? '' : minimum,
    snapshotId: header('X-Plan-Snapshot-Id') || (inherited?.snapshotId ?? ''),
    ...scope,
    effectiveWeekIndex: effectiveWeekIndex(plan),
    weekKey: header('X-Plan-Week-Key') || planWeekKey(plan),
    etag: header('ETag') || (inherited?.etag ?? ''),
    generatedAt: generatedAt > 0 ? generatedAt : inherited?.generatedAt || now,
    storedAt: now,
    validatedAt: now,
    source,
  };
}

export function effectiveWeekIndex({ week_index: index }: PlanPayload): number | null {
  return typeof index === 'number' && Number.isFinite(index) && index >= 0 ? Math.floor(index) : null;
}

/** Too old to be shown, or dated so far ahead that its age cannot be told. */
export function snapshotHardExpired({ generatedAt, storedAt }: PlanSnapshotMetadata): boolean {
  const reference = [generatedAt, storedAt].find((time) => Number.isFinite(time) && time > 0);
  if (reference === undefined) return true;
  const ageMs = clock.now() - reference;
  return ageMs < -TOLERATED_CLOCK_SKEW_MS || ageMs > MAX_PLAN_AGE_MS;
}
