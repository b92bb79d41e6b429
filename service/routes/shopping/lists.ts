/*
 * Reads shopping lists: a member's personal one, the family's, and a member's own share within the
 * family. Each route turns the query into a week index and lets the list be composed for it.
 * Family weeks are resolved against the owner's calendar, whoever is asking. The description gives
 * the lists for today's week.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { repeated, text, wholeText, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { activeFamilyOf, familyOf, type Family } from '../../world/family/family';
import { familySwitchesOf } from '../../world/family/familySwitches';
import { planToday, weekOfKey } from '../../world/plan/planCalendar';
import { hasPlan } from '../../world/plan/planWeeks';
import { COMPACT_CONTRACT, compactList } from '../../world/shopping/compactList';
import { familyList, personalList } from '../../world/shopping/shoppingLists';
import { weekAskedFor, weekQuery } from '../weekFields';

/** Let through and ignored: the list follows the plan, and the plan follows the stored profile. */
const profileEcho = z
  .object({
    goal: text,
    allergies: repeated(text),
    religion: text,
    avoid_foods: repeated(text),
    food_style: text,
    days_per_week: text,
    experience: text,
    equipment: text,
    returning: text,
    training_days_pref: text,
    training_style: text,
    ramp_in_weeks: text,
  })
  .partial().shape;

/**
 * The order decides the answer: a switched-off list gives 503 whatever the revision, while a held
 * or outdated one gives 409. With the family plan at revision 7, a least revision of 8 is refused
 * and 7 passes. Leaving it out means 0.
 */
function refuseUnprepared(family: Family, leastRevision = 0) {
  const { preparedList } = familySwitchesOf(family);
  if (preparedList === 'off') throw refusal(503, 'family_snapshot_contract_not_enabled');
  if (preparedList === 'held' || family.revisions.plan < leastRevision) {
    throw refusal(409, 'family_snapshot_not_ready');
  }
}

const readPersonal = route(
  'GET /nutrition/shopping-list/week',
  { query: { user_id: text, weight_kg: z.string(), ...weekQuery, ...profileEcho } },
  ({ member, query }) => personalList(member, weekAskedFor(member, query)),
);

const readFamily = route(
  'GET /family/nutrition/shopping-list/week',
  {
    query: {
      ...weekQuery,
      response_contract: z.literal(COMPACT_CONTRACT).optional(),
      snapshot_only: z.literal('1').optional(),
      reconciliation_week_key: ymd.optional(),
      min_family_plan_revision: wholeText(0, Number.MAX_SAFE_INTEGER).optional(),
    },
  },
  ({ member, query }) => {
    const family = familyOf(member);
    // The least revision counts only together with snapshot_only; without that flag it is accepted
    // and not looked at.
    if (query.snapshot_only) refuseUnprepared(family, query.min_family_plan_revision);
    // A reconciliation key takes precedence over the week named by the ordinary week query.
    const weekKey = query.reconciliation_week_key;
    const weekIndex = weekKey ? weekOfKey(family.owner, weekKey) : weekAskedFor(family.owner, query);
    const list = familyList(family, member, weekIndex);
    return query.response_contract ? compactList(list) : list;
  },
);

const readOwn = route(
  'GET /family/nutrition/my-shopping-list/week',
  { query: weekQuery },
  ({ member, query }) => {
    const family = familyOf(member);
    // The owner's calendar picks the week, but the member decides whose share is listed.
    return familyList(family, member, weekAskedFor(family.owner, query), 'own');
  },
);

export const shoppingListsArea: Area = {
  routes: [readPersonal, readFamily, readOwn],
  // A list needs a plan behind it, so each is null without one. For the family it is the owner's
  // plan that counts, and each list takes today's week from the calendar of its own plan holder.
  describe(member) {
    const family = activeFamilyOf(member);
    return {
      shopping: hasPlan(member) ? personalList(member, planToday(member).weekIndex) : null,
      family_shopping:
        family && hasPlan(family.owner)
          ? familyList(family, member, planToday(family.owner).weekIndex)
          : null,
    };
  },
};
