import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { getMyFamily } from '@/lib/family/familyGroupClient';
import { createNewestRun } from '@/lib/newestRun';
import { NUTRITION_LOG_SCOPE_PLAN_DAY } from '@/lib/nutrition/dayLog';
import { getNutritionDayLog } from '@/lib/nutrition/dayLogClient';
import { followDayLogs, getHeldDayLog, recallDayLogs } from '@/lib/nutrition/heldDayLogs';
import { isConfirmedNutritionItem } from '@/lib/nutrition/loggedItems';
import {
  clearPlanMealDraft,
  getPlanMealDraft,
  getPlanMealDraftById,
  hydratePlanMealDraft,
  subscribePlanMealDraft,
} from '@/lib/planMeals/drafts/planMealDraftStore';
import { getFullProfile } from '@/lib/profile/profileStore';
import { firstTextAt } from '@/lib/read';
import { knownUserId, ownIdentity } from '@/lib/session/authSession';
import type { MealAddress } from './mealAddress';
import { loggedItemsOf, type Product, productsOf, shownItems } from './mealItems';
import { activeFamilyMembersCount } from './portions';

interface MealState {
  /** Null while nothing is known of the meal, which is not the same as an empty meal. */
  products: Product[] | null;
  familySize: number;
  load: { kind: 'loading' } | { kind: 'done' } | { kind: 'failed'; text: string };
}

const extractUserId = (profile: unknown) =>
  firstTextAt(profile, 'basic.user_id', 'user_id', 'id', 'account.user_id');

/** What one meal holds: by the held day log, the editor's draft and the address. */
export function createMealSource(address: MealAddress) {
  const { ymd, listScope, slot } = address;
  const isPlanned = listScope === NUTRITION_LOG_SCOPE_PLAN_DAY;
  const snapshot = isPlanned ? address.snapshot : [];
  const store = createStore<MealState>({ products: null, familySize: 0, load: { kind: 'loading' } });
  const loads = createNewestRun();
  let unfollow = () => {};

  const draftQueryOf = (userId: string) => (isPlanned ? { userId, ymd, listScope, mealSlot: slot } : {});
  const loggedBy = (userId: string) => loggedItemsOf(getHeldDayLog(userId, ymd), listScope, slot);

  /** Drafts outlast a sign-out and anybody can write a link: the address counts only when nobody is signed in. */
  async function findOwner(): Promise<string> {
    const draft = getPlanMealDraftById(address.draftId);
    const draftOwner = draft === getPlanMealDraft(draftQueryOf(draft?.user_id ?? '')) ? draft?.user_id : '';
    const signedIn = await ownIdentity();
    return signedIn || address.userId || draftOwner || extractUserId(await getFullProfile());
  }

  function draw(userId: string) {
    const draft = getPlanMealDraft(draftQueryOf(userId));
    const items = shownItems(loggedBy(userId), draft, snapshot);
    const isKnown = items.length > 0 || draft || getHeldDayLog(userId, ymd) || !userId || !ymd;
    const products = isKnown ? productsOf(items) : null;
    if (JSON.stringify(products) !== JSON.stringify(store.get().products)) store.patch({ products });
  }

  function follow(userId: string) {
    unfollow();
    const redraw = () => draw(userId);
    const stops = [subscribePlanMealDraft(draftQueryOf(userId), redraw), followDayLogs(userId, redraw)];
    unfollow = () => stops.forEach((stop) => stop());
    void hydratePlanMealDraft(draftQueryOf(userId));
  }

  /** Never fails. From here until `stop`, the products follow the log and the draft. */
  async function load() {
    const run = loads.begin();
    store.patch({ load: { kind: 'loading' } });
    try {
      const userId = await findOwner();
      if (!run.isCurrent()) return;
      follow(userId);
      if (userId && ymd) {
        await recallDayLogs(userId);
        // One list is only merged into a day that is held already.
        await getNutritionDayLog(userId, ymd, getHeldDayLog(userId, ymd) ? listScope : null);
      }
      if (!run.isCurrent()) return;
      // Only on the service's fresh word: a stored log may be older than the member's edits.
      if (loggedBy(userId).some(isConfirmedNutritionItem)) clearPlanMealDraft(draftQueryOf(userId));
      store.patch({ load: { kind: 'done' } });
    } catch (error) {
      if (!run.isCurrent()) return;
      store.patch({ load: { kind: 'failed', text: refusalText(error, 'Не удалось загрузить приём пищи.') } });
    }
  }

  async function loadFamilySize() {
    store.patch({ familySize: activeFamilyMembersCount(await getMyFamily().catch(() => null)) });
  }

  function stop() {
    loads.cancel();
    unfollow();
  }

  if (knownUserId()) draw(knownUserId());
  return { get: store.get, subscribe: store.subscribe, load, loadFamilySize, stop };
}
