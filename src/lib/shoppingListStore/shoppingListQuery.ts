import { isRecord, readText, type JsonRecord } from '../read';
import { accountKeyOf, type AccountKey } from '../session/accountKey';
import { getAuthSession, signedInUserId } from '../session/authSession';
import { shoppingWeekKey, type FamilyShoppingWeek } from '../shopping/shoppingWeek';

/** Names one kept list. */
export interface ShoppingListQuery {
  accountId: AccountKey;
  userId: string;
  /** "family_member" is a member's own part of the family's list. */
  context: 'personal' | 'family' | 'family_member';
  /** "family" goes with the context "family", "mine" with the other two. */
  mode: 'mine' | 'family';
  familyId?: string | null;
  requestedWeekIndex?: number;
  autoWeek?: boolean;
  planner?: string;
}

export type ListScope = Required<ShoppingListQuery> & { familyId: string };

/** The query with its defaults filled in; null when it names no list. */
export function listScopeOf(query: { [Field in keyof ShoppingListQuery]?: unknown }): ListScope | null {
  const context =
    query.context === 'family' || query.context === 'family_member' ? query.context : 'personal';
  const weekIndex = Math.floor(Number(query.requestedWeekIndex));
  const scope: ListScope = {
    accountId: readText(query.accountId),
    userId: readText(query.userId),
    context,
    mode: query.mode === 'family' ? 'family' : 'mine',
    familyId: context === 'personal' ? '' : readText(query.familyId),
    requestedWeekIndex: Number.isFinite(weekIndex) ? Math.max(0, weekIndex) : 0,
    autoWeek: query.autoWeek !== false,
    planner: readText(query.planner) || 'v2',
  };
  const hasOwner = scope.accountId && scope.userId && (context === 'personal' || scope.familyId);
  return hasOwner && (scope.mode === 'family') === (context === 'family') ? scope : null;
}

/** The scope as a stored list and its index entry spell it. */
export function scopeFields(scope: ListScope) {
  return {
    account_id: scope.accountId,
    user_id: scope.userId,
    context: scope.context,
    mode: scope.mode,
    family_id: scope.familyId,
    requested_week_index: scope.requestedWeekIndex,
    auto_week: scope.autoWeek,
    planner: scope.planner,
  };
}

export function readStoredScope(stored: JsonRecord): ListScope | null {
  return listScopeOf({
    accountId: stored.account_id,
    userId: stored.user_id,
    context: stored.context,
    mode: stored.mode,
    familyId: stored.family_id,
    requestedWeekIndex: stored.requested_week_index,
    autoWeek: stored.auto_week,
    planner: stored.planner,
  });
}

/** Whether the value is a whole list of the service, made for this member and this family or none. */
export function isCanonicalList(data: unknown, scope: ListScope): data is FamilyShoppingWeek {
  return (
    isRecord(data) &&
    data.ok === true &&
    Array.isArray(data.items) &&
    Array.isArray(data.groups) &&
    shoppingWeekKey(data) !== '' &&
    ['', scope.userId].includes(readText(data.user_id)) &&
    readText(data.family_id) === scope.familyId
  );
}

export async function activeAccountOwnsQuery({ accountId, userId }: ListScope): Promise<boolean> {
  const session = await getAuthSession();
  const memberId = signedInUserId(session);
  return memberId
    ? userId === memberId && accountId === accountKeyOf(session)
    : accountId === accountKeyOf(null, userId);
}
