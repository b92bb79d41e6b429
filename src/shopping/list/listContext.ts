/*
 * Works out whose list is shown, for which family and with what rights. `readAddress` checks the
 * route's values once; `contextOf` then merges them with the member, the profile, the family state
 * and the list, as each becomes known. The resulting context is also what the store's query is
 * built from, so a wrong id or mode here leads to another list.
 */
import {
  addressChoice,
  addressId,
  addressNumber,
  addressText,
  addressWholeNumber,
} from '@/lib/addressValues';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import type { FamilyState } from '@/lib/family/familyGroupClient';
import { LAST_WEEK_INDEX, PLANNERS } from '@/lib/plan/planRouteParams';
import {
  firstPresentAt,
  firstText,
  firstTextAt,
  type JsonRecord,
  readPath,
  readText,
  readWholeNumber,
} from '@/lib/read';
import { accountKeyOf } from '@/lib/session/accountKey';
import { type FamilyShoppingWeek, shoppingWeekKey } from '@/lib/shopping/shoppingWeek';
import type { ShoppingListQuery } from '@/lib/shoppingListStore/shoppingListQuery';
import type { ListContext, ListMode } from './listState';

/**
 * Tried in this order, and only when neither the member nor the address gives an id.
 */
const USER_ID_PATHS = ['basic.user_id', 'basic.userId', 'user_id', 'userId', 'id'];
const WEIGHT_PATHS = ['basic.weightKg', 'basic.weight_kg', 'basic.weight', 'weightKg', 'weight_kg', 'weight'];
const HIGHEST_WEIGHT_KG = 500;

export type ListAddress = ReturnType<typeof readAddress>;

export function readAddress(route: JsonRecord) {
  const familyId = addressId(route.family_id);
  // The flag alone is not enough: family_active=1 without a family id yields no active family, and
  // `family` below becomes null, not a firm "no".
  const hasActiveFamily = addressText(route.family_active) === '1' && familyId !== '';
  // A request for the family list without an active family falls back to the member's own.
  const mode: ListMode = hasActiveFamily && addressText(route.shopping_mode) === 'family' ? 'family' : 'mine';
  return {
    userId: addressId(route.user_id),
    weekIndex: addressWholeNumber(route.week_index, LAST_WEEK_INDEX) ?? 0,
    planner: addressChoice(route.planner, PLANNERS) ?? 'v2',
    weightKg: String(addressNumber(route.weight_kg, HIGHEST_WEIGHT_KG) || ''),
    goal: addressText(route.goal),
    /** Null when the address does not tell. */
    family:
      hasActiveFamily || addressText(route.family_active) === '0' ? { hasActiveFamily, familyId } : null,
    mode,
  };
}

/** What is known of the member; the list itself adds only its week. */
export type Viewer = {
  member: { user_id: string; account_id?: string } | null;
  profile: JsonRecord | null;
  /**
   * Null while not loaded; a loaded state without a group is an answer and outranks `knownFamily`.
   */
  family: FamilyState | null;
  /** The service's last word from an earlier visit: ids only. It counts until `family` is there. */
  knownFamily: FamilyState | null;
  mode: ListMode;
};

const viewerIdOf = (family: FamilyState | null) =>
  firstTextAt(family, 'family.viewer.user_id', 'viewer.user_id', 'user_id');

/**
 * Either sign suffices: an owner flag that is exactly true, or the viewer's id equal to the
 * owner's. The empty check keeps an unknown viewer from matching an unknown owner.
 */
function isHeadOf(family: FamilyState | null, viewerId: string): boolean {
  return (
    firstPresentAt(family, ['family.viewer.is_owner', 'viewer.is_owner']) === true ||
    (viewerId !== '' && viewerId === firstTextAt(family, 'family.group.owner_user_id'))
  );
}

/**
 * Uses only the viewer named in the state; unlike `contextOf`, it has no user id to fall back on.
 */
export function preferredShoppingModeForFamily(family: FamilyState | null): ListMode {
  return hasActiveNutritionFamilyFromState(family) && isHeadOf(family, viewerIdOf(family))
    ? 'family'
    : 'mine';
}

export function contextOf(
  address: ListAddress,
  viewer: Viewer,
  list: FamilyShoppingWeek | null,
): ListContext {
  const { member, profile } = viewer;
  // The state of this visit comes before the remembered one, even when it says that there is no
  // family.
  const family = viewer.family ?? viewer.knownFamily;
  const userId = firstText(member?.user_id, address.userId, firstTextAt(profile, ...USER_ID_PATHS));
  // A state that does not name its viewer is taken to be about the current user, so ownership can
  // still be found by id.
  const viewerId = viewerIdOf(family) || userId;
  // Any state overrules the address: an old link with family_active=1 does not bring back a family
  // that the state no longer shows as active. The address decides only while both states are null.
  const hasActiveFamily = family
    ? hasActiveNutritionFamilyFromState(family)
    : Boolean(address.family?.hasActiveFamily);
  // The address's id is the last choice, after the list's and the state's, and is dropped when no
  // family is active.
  const assumedFamilyId = hasActiveFamily ? address.family?.familyId : '';
  const isHead = isHeadOf(family, viewerId);
  // The wish for the family list takes effect only in an active family, so `viewer.mode` may stay
  // 'family' without one.
  const isFamilyList = hasActiveFamily && viewer.mode === 'family';
  // The profile holds its goal either as plain text or as an object with a `goal` inside.
  const wordedGoal = typeof profile?.goal === 'string' ? profile.goal : readPath(profile, 'goal.goal');
  return {
    accountId: accountKeyOf(member, userId),
    userId,
    viewerId,
    familyId: firstText(list?.family_id, readPath(family, 'family.group.id'), assumedFamilyId),
    weekKey: list ? shoppingWeekKey(list) : '',
    // The address may name a week that has passed since.
    routeWeekIndex: Math.max(address.weekIndex, readWholeNumber(list?.week_index) ?? 0),
    planner: address.planner,
    goal: firstText(address.goal, wordedGoal, 'maintenance'),
    weightKg: address.weightKg || readText(firstPresentAt(profile, WEIGHT_PATHS) || ''),
    isHead,
    hasActiveFamily,
    isFamilyList,
    isStockEditable: !hasActiveFamily || (isFamilyList && isHead),
  };
}

/** Always the current week. The store takes a query without an owner for no list at all. */
export function shoppingListStoreQuery(context: ListContext): ShoppingListQuery {
  const { accountId, userId, planner, hasActiveFamily, isFamilyList } = context;
  // Keeps a member's own list within a family apart from the list of someone without one, though
  // both have the mode 'mine'.
  const ownContext = hasActiveFamily ? 'family_member' : 'personal';
  return {
    accountId,
    userId,
    context: isFamilyList ? 'family' : ownContext,
    mode: isFamilyList ? 'family' : 'mine',
    familyId: hasActiveFamily ? context.familyId : '',
    requestedWeekIndex: 0,
    autoWeek: true,
    planner,
  };
}
