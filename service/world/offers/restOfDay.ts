/*
 * Collects what a member can still be offered for today and, once today is closed, for tomorrow.
 * Portion advice is computed on the portions sheet and rebuilds from stock on the stock sheet;
 * whether today is closed is read from the portions sheet. A day gets an entry only if there is
 * something to say about it, and the entries are then filtered by the week asked for. The same
 * rebuild of tomorrow also feeds the event sent to families.
 */
import { addDays } from '@/lib/localDay';
import { activeFamilyOf } from '../family/family';
import { loggedItems } from '../foodLog';
import type { Member } from '../member';
import { SLOT_TITLES } from '../plan/meal';
import { dayAt, planDateOf, planToday, type PlanDate } from '../plan/planCalendar';
import { hasPlan } from '../plan/planWeeks';
import { dayBalance, expectedTotals } from './dayBalance';
import { rebuildDay, rebuildPreviewPayload } from './dayRebuild';
import { sheetsOf, type OfferSheets } from './familySheets';
import { remainingMeals, type MealSheet } from './mealSheet';
import { patchPayload } from './patchPayload';
import { advisePortions } from './portionOffer';
import { stagedOffers } from './stagedOffers';

type Preview = ReturnType<typeof rebuildPreviewPayload>;

/**
 * Items that are logged but not confirmed count neither towards closing the day nor towards the
 * source of what was eaten.
 */
const eatenToday = ({ member }: MealSheet) =>
  loggedItems(member, member.world.clock.today()).filter((item) => item.confirmed);

/**
 * Needs something confirmed as well as every meal eaten, because `every` is true for an empty
 * list: a day without planned meals would otherwise be closed from the start.
 */
function isTodayClosed(sheet: MealSheet): boolean {
  const today = sheet.member.world.clock.today();
  return (
    eatenToday(sheet).length > 0 &&
    sheet.meals(planToday(sheet.calendar)).every((meal) => sheet.isEaten(today, meal))
  );
}

/**
 * Null when tomorrow has no plan date or today is still open, so callers need not test for closure
 * themselves.
 */
function tomorrowsRebuild({ portions, stock }: OfferSheets) {
  const tomorrow = planDateOf(stock.calendar, addDays(stock.member.world.clock.today(), 1));
  return tomorrow && isTodayClosed(portions) ? rebuildDay(stock, tomorrow) : null;
}

/**
 * Has three outcomes: a hint to show when there is a preview, a hidden one when a meal already
 * bears the mark of an applied rebuild, and undefined otherwise. The hidden hint is still an
 * object, so it is enough to keep today's entry alive.
 */
function replanHint(sheet: MealSheet, date: PlanDate, preview: Preview | undefined) {
  const ymd = dayAt(sheet.calendar, date);
  if (!preview) {
    const wasRebuilt = sheet.meals(date).some(({ marks }) => marks?.inventory_rebuild_patch_applied);
    return wasRebuilt
      ? { should_show: false, ymd, reason_codes: ['inventory_rebuild_already_finalized'] }
      : undefined;
  }
  const titles = preview.patch_contracts.map(({ target }) => target.meal_title);
  const copy = {
    title: 'Можно обойтись купленным',
    body: 'Части продуктов на сегодня нет дома, но им есть замена из запаса. Докупать ничего не придётся.',
    footer: `Пересобрать сегодня: ${titles.join(', ')}.`,
  };
  // The texts go out twice, flat under `copy` and again inside `hint` with a tone.
  return {
    should_show: true,
    ymd,
    reason_codes: [],
    copy,
    hint: { ...copy, tone: 'locked' },
    meal_titles: titles,
    purchased_items: preview.purchased_items,
    unpurchased_planned_items: preview.unpurchased_planned_items,
  };
}

/**
 * `server_today_ymd` is today even in tomorrow's entry, where `ymd` is one day later.
 */
function entryHead(sheet: MealSheet, date: PlanDate) {
  const today = sheet.member.world.clock.today();
  return { ymd: dayAt(sheet.calendar, date), day_index: date.dayIndex, server_today_ymd: today };
}

function todaysEntry({ portions, stock }: OfferSheets) {
  const date = planToday(portions.calendar);
  const head = entryHead(portions, date);
  const remaining = remainingMeals(portions, date);
  const balance = dayBalance(portions, date);

  // A staged offer may be for another day, hence the match on `ymd`. When one is found the advice
  // is not computed at all, so no second portions offer is made and stored beside it.
  const staged = stagedOffers(portions, 'portions').find(({ day }) => day === head.ymd);
  const { offer, needsOtherFoods } = staged
    ? { offer: staged, needsOtherFoods: false }
    : advisePortions(portions, balance, remaining);
  // A rebuild without a contract would be a card with a dead button.
  const rebuild = rebuildDay(stock, date);
  const preview = rebuild?.offers.length ? rebuildPreviewPayload(stock, rebuild, 'today') : undefined;
  const hint = replanHint(portions, date, preview);
  if (!offer && !needsOtherFoods && !hint) return undefined;

  // A rebuild and a portions offer can go out together; the action then names the rebuild, though
  // the portions preview is still filled. If only other foods would help, the action is undefined
  // and the strategy alone says so.
  const adjustment = {
    decision: {
      action: preview
        ? 'keep_procurement_locked_adjust_only_from_purchased'
        : offer && 'offer_rebalance_remaining_meals',
      recommended_strategy: needsOtherFoods ? 'rebuild_remaining_meal' : undefined,
    },
    macro_balance_policy: preview && { rebuild_constraints: { selection_policy: 'purchased_only' } },
    remaining_plan_meals: remaining.map(({ meal }) => ({ title: SLOT_TITLES[meal.slot], slot: meal.slot })),
    totals: expectedTotals(balance, balance.meals),
  };
  // Items from two different lists give a set of two and the mixed source; one list, or nothing
  // eaten, leaves the field undefined.
  const lists = new Set(eatenToday(portions).map((item) => item.list_scope));
  return {
    ...head,
    actual_source: lists.size > 1 ? 'confirmed_mixed' : undefined,
    remaining_day_adjustment: adjustment,
    remaining_meal_portion_rebalance_preview: offer && { patch_contract: patchPayload(portions, offer) },
    today_inventory_rebuild_preview: preview,
    today_inventory_replan_hint: hint,
  };
}

type ShadowDay = ReturnType<typeof entryHead> &
  Partial<NonNullable<ReturnType<typeof todaysEntry>>> & { next_day_inventory_rebuild_preview?: Preview };

/** The offers that stand in that week: for today, and for tomorrow once today is closed. */
export function remainingDayShadow(sheets: OfferSheets, weekIndex: number) {
  const { portions, stock } = sheets;
  const today = portions.member.world.clock.today();
  const days: ShadowDay[] = [];
  // For another week this is `false` and `todaysEntry` never runs, so no offers are made for today
  // on that call.
  const entry = planToday(portions.calendar).weekIndex === weekIndex && todaysEntry(sheets);
  if (entry) days.push(entry);
  // Computed whatever the week, since the window below needs it. If today is in week 0 and
  // tomorrow in week 1, a call for week 0 reports tomorrow as available without listing it, and a
  // call for week 1 lists it.
  const tomorrow = tomorrowsRebuild(sheets);
  if (tomorrow?.date.weekIndex === weekIndex) {
    const preview = rebuildPreviewPayload(stock, tomorrow, 'next_day_after_close');
    days.push({ ...entryHead(stock, tomorrow.date), next_day_inventory_rebuild_preview: preview });
  }
  // `today_closed` can be a constant because the window is returned only when the day is closed.
  const window = {
    today_closed: true,
    next_day_available: tomorrow !== null,
    next_day_ymd: addDays(today, 1),
  };
  return {
    server_today_ymd: today,
    days,
    inventory_rebuild_action_window: isTodayClosed(portions) ? window : undefined,
  };
}

/** The offers of a personal plan. It has none in a family, where the member eats other meals. */
export function personalOffersPayload(member: Member, weekIndex: number) {
  const sheets = sheetsOf(member);
  const isAlone = sheets.portions.stream === 'personal_plan';
  const dishes = stagedOffers(sheets.portions, 'dish').filter(
    ({ place }) => isAlone && place.weekIndex === weekIndex,
  );
  // Keeps the shape of the real answer, so a reader need not tell a family member from someone
  // without offers.
  const nothing = {
    server_today_ymd: member.world.clock.today(),
    days: [],
    inventory_rebuild_action_window: undefined,
  };
  return {
    remaining_day_plan_shadow: isAlone ? remainingDayShadow(sheets, weekIndex) : nothing,
    chef_bound_recipe_plan_patch_contract_shadow: {
      patch_contracts: dishes.map((offer) => patchPayload(sheets.portions, offer)),
    },
  };
}

/** For the confirmation of a meal; null unless the family's week will really show tomorrow as open. */
export function nextDayInventoryEvent(member: Member) {
  // The checks run before any sheet is built. Closure is read from the log, so the confirmation of
  // the day's last meal must be recorded before this is called.
  const family = activeFamilyOf(member);
  if (!family || !hasPlan(family.owner)) return null;
  const sheets = sheetsOf(member);
  const rebuild = tomorrowsRebuild(sheets);
  // The first offer alone names the meal and the day of the event, and a rebuild without offers
  // sends none.
  const first = rebuild?.offers[0];
  if (!first) return null;
  return {
    event_type: 'next_day_inventory_planning_available',
    title: 'Сегодняшний рацион завершён',
    body: 'Завтрашние приёмы можно собрать из того, что осталось дома.',
    target_id: first.day,
    payload: {
      action_label: `Завтрашний ${SLOT_TITLES[first.meal.slot].toLowerCase()}`,
      target_ymd: first.day,
      week_index: first.place.weekIndex,
      week_key: dayAt(family.owner, { ...first.place, dayIndex: 0 }),
      meal_slot: first.meal.slot,
      family_id: family.id,
    },
  };
}
