/*
 * Keeps the state of one open food replacement and hands out the actions that change it. A press
 * becomes a target, is checked, and then starts a load of candidates, whose answer is kept only
 * while that same target is still open. Sending a replacement or a removal is left to two helpers
 * that get the same context, and while `work` is set, new presses and cancelling have no effect.
 * Rows of days read everything through `optionsFor`, where the candidates are filtered by the
 * search afresh at each call.
 */
import { refusalText } from '@/lib/failureText';
import { dorvakDebugLogsEnabled, log } from '@/lib/log';
import { getFoodReplacementCandidates } from '@/lib/nutrition/foodReplacementClient';
import { firstPresentAt } from '@/lib/read';
import { isNextWeekRow } from '@/plan/state/weekRows';
import type { DayRow } from '@/plan/state/planTabState';
import { alerts } from '@/platform/alerts';
import { readReplacementCandidates } from '../addFood/readReplacementCandidates';
import { isSameDayFoodReplacementTarget } from '../day/itemFacts';
import type { PlanShoppingList } from '../list/createPlanShoppingList';
import type {
  FoodReplacementCandidate,
  FoodReplacementPress,
  FoodReplacementTarget,
  PanelsPlanTab,
  ReplacementOptions,
} from '../planTab';
import {
  filterFoodReplacementCandidates,
  rankFoodReplacementCandidates,
  replacementFoodFamilyKey,
} from './rankCandidates';
import { createRemoval } from './removal';
import { foodReplacementTargetOf } from './replacementTarget';
import { createSubmission } from './submission';

export interface FoodReplacementState {
  /** A new object at every opening. */
  target: FoodReplacementTarget | null;
  /**
   * As ranked at loading and not yet searched; shownCandidatesOf makes the list for the screen.
   */
  candidates: readonly FoodReplacementCandidate[];
  isLoadingCandidates: boolean;
  search: string;
  selected: FoodReplacementCandidate | null;
  errorText: string;
  /**
   * While this is not null, another press or a cancel is ignored.
   */
  work: 'replacing' | 'removing' | null;
}

/**
 * `work` is left out on purpose of this reset: patching with it clears the choice but does not end
 * a submission that is running.
 */
const CLOSED = {
  target: null,
  candidates: [],
  isLoadingCandidates: false,
  search: '',
  selected: null,
  errorText: '',
};

export type FoodReplacement = ReturnType<typeof createFoodReplacement>;

/** The replacement that is open: under a row of a day, or in a sheet when it concerns the week. */
export function createFoodReplacement(tab: PanelsPlanTab, shopping: PlanShoppingList) {
  const state = tab.createState<FoodReplacementState>({ ...CLOSED, work: null });
  const close = () => state.patch(CLOSED);

  /** Only the head changes what a family eats, and only in the family's list. */
  function mayEditFamilyList(): boolean {
    const { isFamilyView } = tab.get();
    return isFamilyView && isHead() && shopping.get().viewMode === 'family';
  }
  // Only a literal true makes a head; a value that is absent or of another type does not.
  const isHead = () =>
    firstPresentAt(tab.get().familyState, ['family.viewer.is_owner', 'viewer.is_owner']) === true;

  // Built after isHead, which is a const and has no value before its line. mayEditFamilyList may
  // stand above it because it reads isHead only when called.
  const context = { tab, shopping, state, close, mayEditFamilyList, isHead };
  const { canRemoveFoodReplacementTarget, submitFoodReplacementRemove } = createRemoval(context);
  const submitFoodReplacement = createSubmission(context);

  // Runs without a pause up to the load, so closing, refusing and opening take effect within the
  // press itself.
  async function handleFoodReplacementPress(press: FoodReplacementPress) {
    const { target: open, work } = state.get();
    if (work) return;
    const target = foodReplacementTargetOf(press);
    const { oldVisibleFoodId, oldFoodId, oldGrams } = target;
    // A second press on the open row closes it. The food is compared by its visible id where there
    // is one. A target with a mode, such as "week", skips this and is opened anew.
    if (
      !target.mode &&
      isSameDayFoodReplacementTarget({ ...press, target: open, oldFoodId: oldVisibleFoodId || oldFoodId })
    )
      return close();
    const refuse = (text: string) => alerts.show('Замена недоступна', text);
    // Both refusals return before the state is touched, so a replacement that was open stays open.
    if (!oldFoodId)
      return refuse('У этого продукта нет food_id. Его нельзя безопасно заменить автоматически.');
    if (oldGrams <= 0) return refuse('У продукта не указаны граммы. Автоматический пересчёт невозможен.');

    log.debug('DAY_REPLACE_TARGET_DEBUG', { ...press });
    // Nothing can be chosen for such a target, so no candidates are asked for.
    if (target.removalOnly) return state.patch({ ...CLOSED, target });
    // Spreading CLOSED first drops the search, the selection and the error of the target before.
    state.patch({ ...CLOSED, target, isLoadingCandidates: true });
    // A failed load becomes an outcome with only errorText, so one patch below serves both endings
    // and the loading flag is cleared either way.
    const outcome = await loadCandidates(oldVisibleFoodId || oldFoodId, target).catch((error: unknown) => ({
      errorText: refusalText(error, 'Не удалось загрузить варианты замены.'),
    }));
    // Compared by identity: if another row was opened or the panel was closed during the load,
    // this late answer is dropped. A copy of the target in the state would break that.
    if (state.get().target === target) state.patch({ ...outcome, isLoadingCandidates: false });
  }

  async function loadCandidates(
    shownId: string,
    { oldVisibleFoodId, oldFoodId, oldGrams }: FoodReplacementTarget,
  ) {
    const { variants, foods } = readReplacementCandidates(
      await getFoodReplacementCandidates(shownId, oldGrams),
    );
    // A variant is left out only when it is the visible food, so the food in oldFoodId can still
    // be offered as a variant. Plain foods are left out for either id.
    const offered = [
      ...variants.filter(({ id }) => id !== oldVisibleFoodId),
      ...foods.filter(({ id }) => ![oldVisibleFoodId, oldFoodId].includes(id)),
    ].filter(({ id }) => id);
    // Keeps the first of each id. Variants stand before foods, so a variant wins over a food with
    // the same id.
    const unique = offered.filter((food) => food === offered.find(({ id }) => id === food.id));
    const candidates = rankFoodReplacementCandidates(unique, shownId);
    if (dorvakDebugLogsEnabled()) logCandidates(candidates, shownId, oldFoodId);
    // An empty list is no failure, yet the member is told why there is nothing to choose.
    const errorText =
      candidates.length > 0 ? '' : 'Для этого продукта пока нет разрешённых вариантов замены.';
    return { candidates, errorText };
  }

  const actions = {
    onReplaceFood: (press: FoodReplacementPress) => void handleFoodReplacementPress(press),
    // A new search drops the selection, which might no longer be among the foods shown.
    onSearchChange: (search: string) => state.patch({ search, selected: null }),
    onSelectReplacement: (selected: FoodReplacementCandidate) => state.patch({ selected }),
    onSubmitReplacement: (candidate: FoodReplacementCandidate) => void submitFoodReplacement(candidate),
    onCancelReplacement() {
      if (!state.get().work) close();
    },
    onRemoveProduct: () => void submitFoodReplacementRemove(),
  };

  return {
    get: state.get,
    actions,
    canRemoveFoodReplacementTarget,

    // A day of the coming week gets the same target and candidates, but neither the posting mark
    // nor the error text.
    optionsFor(day: DayRow): ReplacementOptions {
      const { target, isLoadingCandidates, search, selected, work, errorText } = state.get();
      const isComing = isNextWeekRow(day);
      return {
        ...actions,
        foodReplacementTarget: target,
        foodReplacementCandidatesLoading: isLoadingCandidates,
        foodReplacementSearchQ: search,
        foodReplacementSearchResults: shownCandidatesOf(state.get()),
        foodReplacementSelectedFood: selected,
        foodReplacementPosting: !isComing && work === 'replacing',
        foodReplacementErr: isComing ? '' : errorText,
      };
    },
  };
}

/** Those that fit the search, best first. */
export function shownCandidatesOf({ target, candidates, search }: FoodReplacementState) {
  // Ranks around oldFoodId before the visible id, while loading ranks around the visible one
  // first; where the two differ, the order on screen is the one made here.
  const oldFoodId = target?.oldFoodId || target?.oldVisibleFoodId;
  return target ? filterFoodReplacementCandidates(candidates, search, oldFoodId) : [];
}

/**
 * Called only with the debug flag on. The family is that of the shown food, and the lists are cut
 * to 12 and 8 ids while `count` tells the full number.
 */
function logCandidates(candidates: FoodReplacementCandidate[], shownId: string, oldFoodId: string) {
  const family = replacementFoodFamilyKey(shownId);
  const ids = candidates.map(({ id }) => id);
  log.debug('FOOD_REPLACEMENT_CANDIDATES_DEBUG', {
    scope: 'day',
    old_food_id: oldFoodId,
    visible_food_id: shownId,
    count: ids.length,
    first_ids: ids.slice(0, 12),
    same_family_ids: ids.filter((id) => replacementFoodFamilyKey(id) === family).slice(0, 8),
  });
}
