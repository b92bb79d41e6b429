import { clock, DAY_MS } from '../../clock';
import { fnv1a } from '../../hash';
import { isRecord, readText } from '../../read';

const SCHEMA_VERSION = 1;
const MAX_AGE_MS = 14 * DAY_MS;
const MAX_DRAFTS = 32;
const UNIT_SEPARATOR = '\u001f';

/** With any of the four missing it names no draft, and whatever is asked of it does nothing. */
export interface PlanMealDraftQuery {
  userId?: string | null;
  ymd?: string | null;
  listScope?: string | null;
  mealSlot?: string | null;
}

export type DraftScope = { user_id: string; ymd: string; list_scope: string; meal_slot: string };

/** One meal's items as the editor has them. Every reader gets the same record, so nothing in it may be altered. */
export type PlanMealDraft = Readonly<
  DraftScope & {
    schema_version: typeof SCHEMA_VERSION;
    /** Stays the same through every edit while the draft is in memory, so that a route can name it. */
    draft_id: string;
    base_revision: unknown;
    updated_at: number;
    item_hash: string;
    /** The items hold edits that the plan does not have. */
    dirty: boolean;
    source: 'local_edit' | 'server_projection';
    items: readonly unknown[];
  }
>;

let draftsMade = 0;

export function draftScopeOf(query: { [Field in keyof PlanMealDraftQuery]: unknown }): DraftScope | null {
  const scope = {
    user_id: readText(query.userId),
    ymd: readText(query.ymd).slice(0, 10),
    list_scope: readText(query.listScope),
    meal_slot: readText(query.mealSlot),
  };
  return Object.values(scope).every(Boolean) ? scope : null;
}

export function scopeKeyOf({ user_id, ymd, list_scope, meal_slot }: DraftScope): string {
  return [user_id, ymd, list_scope, meal_slot].join(UNIT_SEPARATOR);
}

/** What the keys of all the member's scopes begin with. */
export const ownerPartOf = (userId: string) => userId + UNIT_SEPARATOR;

function newDraftId(scope: DraftScope, updatedAt: number): string {
  draftsMade = (draftsMade + 1) % 1_000_000;
  const parts = [fnv1a(scopeKeyOf(scope)), updatedAt, draftsMade];
  return `pmd_${parts.map((part) => part.toString(36)).join('_')}`;
}

function itemHash(items: readonly unknown[]): string {
  try {
    return fnv1a(JSON.stringify(items)).toString(36);
  } catch {
    return fnv1a(String(items.length)).toString(36);
  }
}

/** Fills in what a publisher or a stored value leaves out. */
export function draftOf(
  scope: DraftScope,
  fields: { [Field in keyof PlanMealDraft]?: unknown } & Pick<PlanMealDraft, 'updated_at' | 'items'>,
): PlanMealDraft {
  const { updated_at, items } = fields;
  return {
    schema_version: SCHEMA_VERSION,
    draft_id: readText(fields.draft_id) || newDraftId(scope, updated_at),
    ...scope,
    base_revision: fields.base_revision || null,
    updated_at,
    item_hash: readText(fields.item_hash) || itemHash(items),
    dirty: fields.dirty !== false,
    source: fields.source === 'server_projection' ? 'server_projection' : 'local_edit',
    items,
  };
}

export function isFresh(updatedAt: number): boolean {
  return Number.isFinite(updatedAt) && clock.now() - updatedAt <= MAX_AGE_MS;
}

/** Null unless the value is a fresh draft of exactly this scope. */
export function readStoredDraft(scope: DraftScope, stored: unknown): PlanMealDraft | null {
  if (!isRecord(stored) || Number(stored.schema_version) !== SCHEMA_VERSION) return null;
  const { user_id, ymd, list_scope, meal_slot, items } = stored;
  const storedScope = draftScopeOf({ userId: user_id, ymd, listScope: list_scope, mealSlot: meal_slot });
  const updated_at = Number(stored.updated_at);
  const isOwn = storedScope && scopeKeyOf(storedScope) === scopeKeyOf(scope);
  return isOwn && Array.isArray(items) && isFresh(updated_at)
    ? draftOf(scope, { ...stored, updated_at, items })
    : null;
}

/** Those that are too old, and those that the newest leave no room for. */
export function surplusOf<Dated extends { updated_at: number }>(drafts: Dated[]): Dated[] {
  const fresh = drafts.filter(({ updated_at }) => isFresh(updated_at));
  const kept = fresh.sort((one, other) => one.updated_at - other.updated_at).slice(-MAX_DRAFTS);
  return drafts.filter((draft) => !kept.includes(draft));
}
