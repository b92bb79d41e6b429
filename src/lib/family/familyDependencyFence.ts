import { isRecord } from '../read';

const COUNTERS = [
  'family_plan_revision',
  'inventory_revision',
  'member_day_log_revision',
  'member_projection_revision',
  'global_revision',
] as const;

/** The revision of each kind of family data that the service computed a view of the family's plan from. */
export type FamilyDependencyFence = Readonly<Record<(typeof COUNTERS)[number], number>>;

/** A whole number from 0 up. Null and the empty text are 0; an absent value is no number. */
export function readCounter(value: unknown): number | null {
  const number = value === null || typeof value === 'string' ? Number(value) : value;
  return typeof number === 'number' && Number.isSafeInteger(number) && number >= 0 ? number : null;
}

/** The five counters alone, or null when one of them is missing or is no counter. */
export function normalizeFamilyDependencyFence(value: unknown): FamilyDependencyFence | null {
  if (!isRecord(value)) return null;
  const counters = COUNTERS.map((name) => [name, readCounter(value[name])] as const);
  if (counters.some(([, counter]) => counter === null)) return null;
  return Object.fromEntries(counters) as FamilyDependencyFence;
}

/** Fences are only partly ordered: each of two may be ahead of the other in some counter. */
export function familyDependencyFenceAtLeast(a: FamilyDependencyFence, b: FamilyDependencyFence): boolean {
  return COUNTERS.every((name) => a[name] >= b[name]);
}

/** Equal for equal fences: "[12,4,30,7,51]". */
export function familyFenceKey(fence: FamilyDependencyFence): string {
  return JSON.stringify(COUNTERS.map((name) => fence[name]));
}
