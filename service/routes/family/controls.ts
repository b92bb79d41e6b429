/*
 * Puts a family into a wanted state through control routes: who belongs to it, its counters, its
 * menu, the day its plans have reached and its switches. Members are found by email and lead to
 * their family, so most changes can be asked for by whoever belongs to it. The changes go through
 * the same world functions that the other family code reads from, and the area's description
 * reports the group together with its revisions.
 */
import { z } from 'zod';
import { addDays } from '@/lib/localDay';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import { memberByEmail } from '../../world/accounts';
import {
  activeFamilyOf,
  familyOf,
  fenceOf,
  groupOf,
  membersOf,
  raiseFamilyRevision,
} from '../../world/family/family';
import { foundFamily, groupPayload, joinFamily, leaveFamily } from '../../world/family/familyGroup';
import { replaceSharedFood } from '../../world/family/familyReplacements';
import { familySwitchesOf } from '../../world/family/familySwitches';
import { commonDietOf, familyMealAt, raiseStream } from '../../world/family/familyWeeks';
import { foodById } from '../../world/foods/foods';
import { substitutesFor } from '../../world/foods/substitutes';
import { planToday } from '../../world/plan/planCalendar';
import { replacePlan } from '../../world/plan/planCycle';
import { dayIndexField, weekIndexField } from '../planFields';

const FENCE_COUNTERS = [
  'family_plan_revision',
  'inventory_revision',
  'member_day_log_revision',
  'member_projection_revision',
  'global_revision',
] as const;

/** Makes that member the head of a family with exactly these others, wherever they were before. */
const setMembers = openRoute(
  'POST /__control/family/members',
  { body: z.strictObject({ email: text, members: z.array(text) }) },
  ({ world, body }) => {
    const head = memberByEmail(world, body.email);
    // Everybody is looked up before anyone is moved, so a lookup that throws leaves the families
    // as they were.
    const others = body.members.map((email) => memberByEmail(world, email));
    // A head who already owns a group keeps it. One who is in somebody else's group, or in none,
    // goes through leaveFamily before a family is founded.
    if (groupOf(head)?.owner !== head) leaveFamily(head);
    const family = foundFamily(head, 'Моя семья');
    // First those not named go, then those named come in. With A and B in the family and B and C
    // on the list, A leaves, B stays and C joins. The head is never on the way out, even if the
    // list does not name them.
    for (const member of membersOf(family))
      if (member !== head && !others.includes(member)) leaveFamily(member);
    for (const member of others) {
      // Somebody from another group has to leave it before joining this one.
      if (groupOf(member) !== family) leaveFamily(member);
      joinFamily(family, member);
    }
    return groupPayload(family, head);
  },
);

/** As if something had been changed on another phone. */
const raiseRevision = openRoute(
  'POST /__control/family/revision',
  {
    body: z.strictObject({
      email: text,
      stream: z.enum(['family_plan', 'family_member_projection', 'inventory']).default('family_plan'),
    }),
  },
  ({ world, body }) => {
    const member = memberByEmail(world, body.email);
    const family = familyOf(member);
    // The inventory has one counter for the family, whereas a member's projection is counted for
    // each member, so raiseStream also needs to know whose it is.
    if (body.stream === 'inventory') raiseFamilyRevision(family, 'inventory');
    else raiseStream(family, body.stream, member);
    return fenceOf(family, member);
  },
);

/** As if the head had replaced the first food of a day's first meal. */
const editMenu = openRoute(
  'POST /__control/family/edit',
  {
    body: z.strictObject({
      email: text,
      week_index: weekIndexField.optional(),
      day_index: dayIndexField.default(0),
    }),
  },
  ({ world, body }) => {
    const family = familyOf(memberByEmail(world, body.email));
    // Without a week, the current one is taken from the owner's plan, whichever member the email
    // names.
    const weekIndex = body.week_index ?? planToday(family.owner).weekIndex;
    const place = { weekIndex, dayIndex: body.day_index, mealIndex: 0 };
    const [old] = familyMealAt(family, place).shared.items;
    // Substitutes are sought under the diet common to the family, and the first is taken. An empty
    // meal or a food without substitutes leaves food undefined, and the error below comes before
    // anything is changed.
    const [food] = old ? substitutesFor(foodById(old.foodId), commonDietOf(family)) : [];
    if (!old || !food) throw new Error('Nothing can take the place of that food');
    replaceSharedFood(family, [{ place, oldFoodId: old.foodId }], food);
    return { old_food_id: old.foodId, new_food_id: food.id };
  },
);

/** New plans for all members, in which today is that day; the clock stays. */
const moveToDay = openRoute(
  'POST /__control/family/day',
  { body: z.strictObject({ email: text, week_index: weekIndexField, day_index: dayIndexField }) },
  ({ world, body }) => {
    // Both indices count from 0. For week 1 and day 2 the plan starts 7 + 2 = 9 days back, so with
    // today at 2025-03-12 it starts on 2025-03-03.
    const startDay = addDays(world.clock.today(), -7 * body.week_index - body.day_index);
    for (const member of membersOf(familyOf(memberByEmail(world, body.email)))) replacePlan(member, startDay);
    return { plan_start_ymd: startDay };
  },
);

const setSwitches = openRoute(
  'POST /__control/family/switches',
  {
    body: z.strictObject({
      email: text,
      prepared_list: z.enum(['ready', 'held', 'off']).optional(),
      queued_writes: z.boolean().optional(),
      fence_without: z.enum(FENCE_COUNTERS).nullable().optional(),
    }),
  },
  ({ world, body }) => {
    const switches = familySwitchesOf(familyOf(memberByEmail(world, body.email)));
    switches.preparedList = body.prepared_list ?? switches.preparedList;
    switches.queuedWrites = body.queued_writes ?? switches.queuedWrites;
    // Null is a value to be stored here, while a field that was not sent changes nothing. The ??
    // used for the other two switches would treat both alike and so could never store null.
    if (body.fence_without !== undefined) switches.fenceWithout = body.fence_without;
    return DONE;
  },
);

export const familyControlsArea: Area = {
  routes: [],
  controls: [setMembers, raiseRevision, editMenu, moveToDay, setSwitches],
  describe(member) {
    const family = activeFamilyOf(member);
    return {
      family: family ? { ...groupPayload(family, member), revisions: fenceOf(family, member) } : null,
    };
  },
};
