/*
 * Builds the response bodies for a family week from the served meals. One function gives the facts
 * that name the week, another walks its days and leaves the shape of each meal to its caller, and
 * the full week payload joins both with the training and rest-of-day shadows. Amounts have two
 * scopes throughout: shared items carry the family's sum, while day totals and targets are the
 * viewer's. Dates and week keys follow the owner's plan, whoever is viewing.
 */
import { createHash } from 'node:crypto';
import type { Member } from '../member';
import { familySheets } from '../offers/familySheets';
import { remainingDayShadow } from '../offers/restOfDay';
import { dayTotals, mealFingerprint, type MealItem } from '../plan/meal';
import { itemPayload, mealPayload } from '../plan/mealPayload';
import { dayAt, weekKeyOf } from '../plan/planCalendar';
import { displayNameOf, fenceOf, membershipOf, membersOf, type Family } from './family';
import { groupAmountOf, portionOf, type FamilyMeal } from './familyMeal';
import { familySwitchesOf } from './familySwitches';
import { familyMeals, targetsOf } from './familyWeeks';
import { portionItemsPayload } from './portionPayload';
import { trainingOverlayPayload } from './trainingPortions';

/**
 * Both views give the same body apart from the response_view label; having any view is what drops
 * base_items.
 */
type FamilyView = 'family_viewer_compact' | 'family_compact';
export type FamilyWeekPayload = ReturnType<typeof familyWeekPayload>;

function sharedItemPayload(family: Family, meal: FamilyMeal, item: MealItem) {
  const { grams, count } = groupAmountOf(meal, membersOf(family), item.foodId);
  return { ...itemPayload({ ...item, grams }), group_total_grams: grams, group_members_count: count };
}

/** Target and totals are the viewer's: the app puts the viewer's portion in place of the items, and keeps them. */
export function familyMealPayload(family: Family, meal: FamilyMeal, viewer: Member) {
  // The items must follow the spread, or the viewer's portion would win. They keep the order of
  // the shared meal, because item_index in the member portions counts shared food by that order.
  return {
    ...mealPayload(portionOf(meal, viewer)),
    items: meal.shared.items.map((item) => sharedItemPayload(family, meal, item)),
    member_portions: membersOf(family).map((member) => ({
      user_id: member.userId,
      member_id: membershipOf(family, member).id,
      display_name: displayNameOf(member),
      member_meal_target_kcal: portionOf(meal, member).targetKcal,
      items: portionItemsPayload(family, meal, member),
    })),
  };
}

/** Changes with the shared menu alone, so that a week seen ahead of time is recognised when it begins. */
function weekRevisionPayload(family: Family, weekIndex: number) {
  // The nesting by day stays in the hashed text, so a meal moved to another day changes the hash.
  // Family id and week key keep equal menus of other families or weeks apart.
  const menu = familyMeals(family, weekIndex).map((day) => day.map(({ shared }) => mealFingerprint(shared)));
  const content = JSON.stringify([family.id, weekKeyOf(family.owner, weekIndex), menu]);
  const hash = createHash('sha256').update(content).digest('hex');
  return { revision_id: `fwr_${hash.slice(0, 16)}`, content_hash: hash };
}

/** What names a family week, in the present week and in the one seen ahead of time. */
export function familyWeekFacts(family: Family, viewer: Member, weekIndex: number) {
  const members = membersOf(family);
  const weekKey = weekKeyOf(family.owner, weekIndex);
  const { queuedWrites, fenceWithout } = familySwitchesOf(family);
  const fence: Partial<ReturnType<typeof fenceOf>> = fenceOf(family, viewer);
  // The counter's key is then absent from the fence, not null; the Partial type is what allows the
  // delete.
  if (fenceWithout) delete fence[fenceWithout];
  // With queued writes off the contract version is undefined, and JSON leaves the key out.
  return {
    ok: true,
    family_id: family.id,
    viewer_user_id: viewer.userId,
    base_user_id: family.owner.userId,
    members: members.map((member) => ({ user_id: member.userId, display_name: displayNameOf(member) })),
    active_member_user_ids: members.map((member) => member.userId),
    plan_id: `plan_${family.id}`,
    planner_meta: { planner: 'v2' },
    week_index: weekIndex,
    week_key: weekKey,
    week_start_ymd: weekKey,
    server_today_ymd: family.world.clock.today(),
    mutation_contract_version: queuedWrites ? 1 : undefined,
    family_plan_revision: family.revisions.plan,
    family_dependency_fence: fence,
    family_week_revision: weekRevisionPayload(family, weekIndex),
  };
}

export function familyDaysPayload<MealPayload>(
  family: Family,
  viewer: Member,
  weekIndex: number,
  payloadOf: (meal: FamilyMeal) => MealPayload,
) {
  // The totals come from the viewer's portions whatever payloadOf returns, so a caller that
  // reshapes the items cannot change them.
  return familyMeals(family, weekIndex).map((meals, dayIndex) => ({
    ymd: dayAt(family.owner, { weekIndex, dayIndex }),
    day_index: dayIndex,
    meals: meals.map(payloadOf),
    totals: dayTotals(meals.map((meal) => portionOf(meal, viewer))),
    nutrition_targets: { daily: targetsOf(family, viewer) },
  }));
}

/** The body of the family's week plan and of its snapshot. The same state always gives the same text. */
export function familyWeekPayload(family: Family, viewer: Member, weekIndex: number, view?: FamilyView) {
  // Without a view each meal also has base_items, the shared items in amounts for one person,
  // beside items with the family's sums. With a view that field is undefined and drops out of the
  // JSON.
  return {
    ...familyWeekFacts(family, viewer, weekIndex),
    response_view: view,
    response_compact: view !== undefined,
    week_plan: familyDaysPayload(family, viewer, weekIndex, (meal) => ({
      ...familyMealPayload(family, meal, viewer),
      base_items: view ? undefined : meal.shared.items.map(itemPayload),
    })),
    family_training_nutrition_overlay_shadow: trainingOverlayPayload(family, viewer, weekIndex),
    remaining_day_plan_shadow: remainingDayShadow(familySheets(family, viewer), weekIndex),
  };
}
