/*
 * Holds the week's shopping list for the day panels and keeps it in step with the plan, the
 * profile, the family and the mutation outbox. A load picks one of three requests, lays waiting
 * personal marks over the answer, and writes the state only if it is still the newest load of the
 * same account. A purchase mark shows in the state at once and is sent afterwards: family marks
 * and "mark all" go straight to the service, a single personal mark through the outbox. Watches on
 * the tab start new loads while the weekly products are open.
 */
import { clock } from '@/lib/clock';
import { refusalText } from '@/lib/failureText';
import {
  getFamilyNutritionMyShoppingListWeek,
  getFamilyNutritionShoppingListWeek,
  setFamilyNutritionShoppingListItemPurchased,
  setFamilyNutritionShoppingListItemsPurchased,
} from '@/lib/family/familyShoppingClient';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { dorvakDebugLogsEnabled, errorFields, log } from '@/lib/log';
import type { MutationOutboxEvent } from '@/lib/mutationOutbox/events';
import { isPersonalPlanMutationKind } from '@/lib/mutationOutbox/mutationKinds';
import type { MutationOperation } from '@/lib/mutationOutbox/operation';
import {
  enqueueMutation,
  getMutationOutboxOperations,
  subscribeMutationOutbox,
} from '@/lib/mutationOutbox/runtime';
import { createNewestRun } from '@/lib/newestRun';
import { firstText, firstTextAt, type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';
import {
  getNutritionShoppingListWeek,
  setNutritionShoppingListItemsPurchased,
} from '@/lib/shopping/shoppingListClient';
import { enqueueNutritionShoppingListItemPurchased } from '@/lib/shopping/shoppingMutations';
import type { FamilyShoppingWeek, ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { alerts } from '@/platform/alerts';
import type { PanelsPlanTab } from '../planTab';
import { logListSources } from './logListSources';
import { personalListParams } from './personalListParams';
import {
  changeItems,
  itemKeyOf,
  listWeekKeyOf,
  projectShoppingListWithOutbox,
} from './projectShoppingListWithOutbox';
import type { ShoppingProductRow, ShoppingViewMode } from './weeklyProductsForView';
import { withdrawWaitingMarks } from './withdrawWaitingMarks';

interface PlanShoppingListState {
  list: FamilyShoppingWeek | null;
  isLoading: boolean;
  errorText: string;
  /**
   * Key of the product marked last, until that mark is done; null when none is being saved.
   */
  savingItemKey: string | null;
  isSavingAll: boolean;
  /** Which list a member of an active family sees. */
  viewMode: ShoppingViewMode;
  isWeeklyProductsOpen: boolean;
}

export type PlanShoppingList = ReturnType<typeof createPlanShoppingList>;

const ALERT_TITLE = 'Список покупок';

/** The week's shopping list beside a day's food. The shopping screen keeps its own. */
export function createPlanShoppingList(tab: PanelsPlanTab) {
  const state = tab.createState<PlanShoppingListState>({
    list: null,
    isLoading: false,
    errorText: '',
    savingItemKey: null,
    isSavingAll: false,
    viewMode: 'mine',
    isWeeklyProductsOpen: false,
  });
  const loads = createNewestRun();

  const hasActiveFamily = () => hasActiveNutritionFamilyFromState(tab.get().familyState);
  // A view mode of 'family' counts only while the family is active, so a stale mode can't ask for
  // a family list.
  const isFamilyList = () => hasActiveFamily() && state.get().viewMode === 'family';
  const planUserId = () => readText(tab.get().apiPlan?.user_id);
  const familyId = () => firstTextAt(tab.get().familyState, 'family.group.id') || null;

  /** Null when the member's own list can't be worked out yet. */
  function chooseRequest(): (() => Promise<FamilyShoppingWeek | null>) | null {
    const { apiPlan, profile } = tab.get();
    const week = {
      week_index: Number(apiPlan?.week_index) || 0,
      auto_week: 1,
      planner: firstTextAt(apiPlan, 'planner_meta.planner') || 'v2',
    };
    // Only the last of the three requests is built from the plan and profile, so only it can be
    // impossible to make.
    if (isFamilyList()) return () => getFamilyNutritionShoppingListWeek(week);
    if (hasActiveFamily()) return () => getFamilyNutritionMyShoppingListWeek(week);
    const params = personalListParams(apiPlan, profile, week);
    return params && (() => getNutritionShoppingListWeek(params));
  }

  async function requestList(request: () => Promise<FamilyShoppingWeek | null>) {
    // Read before the first wait, so that the log names the view the list was asked for, even if
    // the member switches meanwhile.
    const { viewMode } = state.get();
    const userId = planUserId();
    // The member's own part of a family list is marked through the personal outbox too; only the
    // whole family's list goes without the projection.
    const hasOwnMarks = !isFamilyList();
    // A mark that arrives meanwhile has left the outbox, and may be missing from the answer all the same.
    const before = hasOwnMarks ? await getMutationOutboxOperations(userId) : [];
    const answer = await request();
    if (dorvakDebugLogsEnabled()) logListSources(answer, viewMode);
    if (!hasOwnMarks) return answer;
    const now = await getMutationOutboxOperations(userId);
    const isGone = ({ op_id }: MutationOperation) => now.every((operation) => operation.op_id !== op_id);
    // Marks that left the outbox during the request come first, then those in it now. With A and B
    // before and B and C after, the list gets A, B, C.
    return projectShoppingListWithOutbox(answer, [...before.filter(isGone), ...now]);
  }

  async function loadPlanShoppingList() {
    // Begun before the request is chosen, so that even a load that ends without a request outdates
    // the one before it.
    const run = loads.begin();
    const isSameAccount = tab.holdAccount();
    const request = chooseRequest();
    if (!request) return state.patch({ list: null, isLoading: false });

    state.patch({ isLoading: true, errorText: '' });
    const outcome = await requestList(request).then(
      (list) => ({ list }),
      (error: unknown) => ({
        list: null,
        errorText: refusalText(error, 'Не удалось загрузить список покупок.'),
      }),
    );
    // A failed load brings a null list along with its error text, so the old list goes. An
    // outdated load writes nothing, not even isLoading, which belongs to the newer one.
    if (run.isCurrent() && isSameAccount()) state.patch({ isLoading: false, ...outcome });
  }

  // Shows a mark without waiting for the service. Without isMeant it marks the whole list;
  // products left out are returned as they are.
  function markLocally(isPurchased: boolean, isMeant: (itemKey: string) => boolean = () => true) {
    const { list } = state.get();
    const now = new Date(clock.now()).toISOString();
    const mark = (item: ShoppingItem): ShoppingItem => {
      const item_key = itemKeyOf(item);
      if (!isMeant(item_key)) return item;
      // A product already bought keeps its first purchase time when it is marked again.
      const purchased_at = isPurchased ? item.purchased_at || now : null;
      // What became of an earlier mark says nothing of this one.
      return { ...item, item_key, is_purchased: isPurchased, purchased_at, mutation_outbox: undefined };
    };
    if (list) state.patch({ list: changeItems(list, (items) => items.map(mark)) });
  }

  /** What every mark tells the service of the shown list. */
  function markedWeek() {
    const { list } = state.get();
    return {
      week_key: listWeekKeyOf(list),
      week_index: Number(list?.week_index ?? tab.get().apiPlan?.week_index) || 0,
    };
  }

  async function togglePlanShoppingItemPurchased(row: ShoppingItem | ShoppingProductRow) {
    // A row of the products view carries its list item in raw. Both are merged, and the row's own
    // fields win.
    const { raw, ...fields }: JsonRecord = { ...row };
    const item: ShoppingItem = { ...readRecord(raw), ...fields };
    const food_id = firstText(item.food_id, item.id);
    const item_key = firstText(item.item_key, food_id);
    const is_purchased = !item.is_purchased;
    const user_id = planUserId();
    const week = markedWeek();
    // Without a user, a week or a product key the mark would have no address, so nothing is
    // changed or sent.
    if (!user_id || !week.week_key || !item_key) {
      return alerts.show(
        ALERT_TITLE,
        'Не удалось определить продукт недели. Обнови список и попробуй ещё раз.',
      );
    }

    const isSameAccount = tab.holdAccount();
    const isFamily = isFamilyList();
    const prefix = isFamily ? 'family_shopping_item' : 'shopping_item';
    // The request id ends with the time, so each press gets its own. Buying oats_dry gives
    // "shopping_item:2026-03-09:oats_dry:1:" and then the milliseconds.
    const mark = {
      ...week,
      item_key,
      food_id: food_id || null,
      is_purchased,
      planned_grams: plannedGramsOf(item),
      request_id: [prefix, week.week_key, item_key, Number(is_purchased), clock.now()].join(':'),
    };
    state.patch({ savingItemKey: item_key });
    markLocally(is_purchased, (key) => key === item_key);
    try {
      if (isFamily) {
        await setFamilyNutritionShoppingListItemPurchased({ ...mark, expected_family_id: familyId() });
      } else {
        // This wait ends with the mark in the outbox, not with the service's answer. A later
        // refusal arrives through onOutboxEvent.
        await enqueueNutritionShoppingListItemPurchased({ ...mark, user_id });
      }
      // A list that was asked for before the mark would come without it.
      if (isSameAccount() && (isFamily || state.get().isLoading)) await loadPlanShoppingList();
    } catch (error) {
      if (!isSameAccount()) return;
      // Turns back this one product and leaves the marks made on others meanwhile.
      markLocally(!is_purchased, (key) => key === item_key);
      alerts.show(ALERT_TITLE, refusalText(error, 'Не удалось сохранить отметку.'));
    } finally {
      // Another product may have been pressed during the wait, and its key must stay until its own
      // mark is done.
      if (isSameAccount() && state.get().savingItemKey === item_key) state.patch({ savingItemKey: null });
    }
  }

  async function setPlanShoppingItemsPurchased(is_purchased: boolean) {
    const user_id = planUserId();
    const week = markedWeek();
    const items = readRecords(state.get().list?.items).flatMap((item) => {
      const item_key = itemKeyOf(item);
      const entry = {
        item_key,
        food_id: readText(item.food_id) || null,
        planned_grams: plannedGramsOf(item),
      };
      // A product without a key can't be named to the service and is left out; if none remains,
      // the alert below is shown.
      return item_key ? [entry] : [];
    });
    if (!user_id || !week.week_key || items.length === 0) {
      return alerts.show(
        ALERT_TITLE,
        'Не удалось определить продукты недели. Обнови список и попробуй ещё раз.',
      );
    }

    const isSameAccount = tab.holdAccount();
    const isFamily = isFamilyList();
    const prefix = isFamily ? 'family_shopping_bulk' : 'shopping_items';
    const request_id = [prefix, week.week_key, Number(is_purchased), clock.now()].join(':');
    const marks = { ...week, is_purchased, items, request_id };
    // Stays empty for a family list, so the catch block then has nothing to queue again.
    let withdrawn: MutationOperation[] = [];
    state.patch({ isSavingAll: true });
    markLocally(is_purchased);
    try {
      if (isFamily) {
        await setFamilyNutritionShoppingListItemsPurchased({ ...marks, expected_family_id: familyId() });
      } else {
        const itemKeys = items.map(({ item_key }) => item_key);
        // A single mark still waiting would reach the service after "mark all" and undo it for its
        // product, so those marks are taken out first and kept for the case of failure.
        withdrawn = await withdrawWaitingMarks(user_id, week.week_key, itemKeys);
        await setNutritionShoppingListItemsPurchased({ ...marks, user_id });
      }
    } catch (error) {
      // The earlier marks still hold, since this change did not take their place.
      for (const operation of withdrawn) await enqueueMutation(operation).catch(logLostMark);
      // The marks are queued again even after a change of account, as they belong to the user who
      // made them; only the alert is held back.
      if (isSameAccount())
        alerts.show(ALERT_TITLE, refusalText(error, 'Не удалось обновить отметки списка.'));
    }
    if (!isSameAccount()) return;
    // Runs after success and failure alike. After a failure it replaces the local marks with what
    // the service has, plus the marks queued again. isSavingAll stays true until then.
    await loadPlanShoppingList();
    if (isSameAccount()) state.patch({ isSavingAll: false });
  }

  function onOutboxEvent({ type, user_id, operation }: MutationOutboxEvent) {
    // Events of another user, or those that come before the plan names its user, don't concern the
    // shown list.
    if (!operation || !user_id || user_id !== planUserId()) return;
    // A lost mark is still shown as made, and only a new load corrects that. An acknowledged plan
    // change may alter what has to be bought.
    const isLostMark =
      (type === 'conflict' || type === 'failed') && operation.kind.startsWith('shopping.personal.');
    const isPlanChange = type === 'ack' && isPersonalPlanMutationKind(operation.kind);
    if (isLostMark || isPlanChange) void loadPlanShoppingList();
  }

  tab.watch(
    () => [],
    () => subscribeMutationOutbox(onOutboxEvent),
  );
  // Once the family is no longer active the mode goes back to 'mine', so a family joined later
  // doesn't open on the shared list.
  tab.watch(
    ({ familyState }) => [hasActiveNutritionFamilyFromState(familyState)],
    () => {
      if (!hasActiveFamily()) state.patch({ viewMode: 'mine' });
    },
  );
  // Opening another day, or the same one in another mode, folds the weekly products.
  tab.watch(
    ({ openDay }) => [openDay?.ymd, openDay?.mode],
    () => state.patch({ isWeeklyProductsOpen: false }),
  );
  // With the products folded, changes of these values ask for nothing. Unfolding them is itself
  // such a change, so the list is fetched then.
  tab.watch(
    ({ apiPlan, profile, familyState, lastPullStartedAt }) => {
      const { isWeeklyProductsOpen, viewMode } = state.get();
      return [isWeeklyProductsOpen, viewMode, apiPlan, profile, familyState, lastPullStartedAt];
    },
    () => {
      if (state.get().isWeeklyProductsOpen) void loadPlanShoppingList();
    },
  );

  return {
    get: state.get,
    loadPlanShoppingList,
    togglePlanShoppingItemPurchased,
    setPlanShoppingItemsPurchased,
    /** Shows the list that came with another change. */
    showList(list: FamilyShoppingWeek) {
      // A load under way would overwrite this newer list. Once cancelled it no longer resets
      // isLoading, so that is done here.
      loads.cancel();
      state.patch({ list, isLoading: false, errorText: '' });
    },
    setViewMode: (viewMode: ShoppingViewMode) => state.patch({ viewMode }),
    setWeeklyProductsOpen: (isWeeklyProductsOpen: boolean) => state.patch({ isWeeklyProductsOpen }),
  };
}

function plannedGramsOf(item: ShoppingItem): number | null {
  // Zero and unreadable amounts become null. A purchase amount of 0 also gives null, as
  // total_grams stands in only for a missing one.
  return Number(item.purchase_grams_exact ?? item.total_grams) || null;
}

/**
 * Handles the failure of one mark, so that the loop goes on to queue the others.
 */
function logLostMark(error: unknown) {
  log.warn('A purchase mark was not queued again', errorFields(error));
}
