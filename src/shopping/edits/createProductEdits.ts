/*
 * Holds the state behind the edit sheets and runs the replacements and removals they ask for. A
 * tap on a row leads to the actions sheet or straight to a target; a target opens the replacement
 * sheet, which gets its candidates, takes a choice and applies it to the plan. Both kinds of write
 * share `isBusy`, so neither starts during the other.
 */
import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { getFoodReplacementCandidates } from '@/lib/nutrition/foodReplacementClient';
import { countConfirmedChanges } from '@/lib/planStore/confirmedChanges';
import type { JsonRecord } from '@/lib/read';
import { type ShoppingItem, shoppingItemKey } from '@/lib/shopping/shoppingWeek';
import { alerts } from '@/platform/alerts';
import type { ShoppingList } from '../list/createShoppingList';
import type { ListView } from '../listView';
import type { Stock } from '../stock/createStock';
import { type ReplacementFood, replacementFoodsOf } from './candidates';
import { removalRefusal, removeFromPlan } from './productRemoval';
import { type ReplacementTarget, replacementTargetOf } from './replacementTarget';
import { replaceProduct } from './replaceProduct';

type ProductAction = 'replace' | 'correctStock' | 'remove' | 'zeroStock';

export interface ProductEditsState {
  /** The row whose actions are on offer. */
  actionsItem: ShoppingItem | null;
  /** The replacement sheet is open while there is one. */
  target: ReplacementTarget | null;
  /** Null until the service has answered. */
  candidates: ReplacementFood[] | null;
  isLoadingCandidates: boolean;
  search: string;
  selected: ReplacementFood | null;
  errorText: string;
  /** A replacement or a removal is under way. */
  isBusy: boolean;
}

export type ProductEdits = ReturnType<typeof createProductEdits>;

/**
 * Leaves out `isBusy`, so closing the sheet does not end the lock of a write. Spread under a new
 * target, it clears the search, choice and error of the product before.
 */
const CLOSED = {
  target: null,
  candidates: null,
  isLoadingCandidates: false,
  search: '',
  selected: null,
  errorText: '',
};

/** Replacing and removing the products of a shopping list. */
export function createProductEdits({
  list,
  view,
  stock,
}: {
  list: ShoppingList;
  view: ListView;
  stock: Stock;
}) {
  const store = createStore<ProductEditsState>({ ...CLOSED, actionsItem: null, isBusy: false });
  // Keeps the unfiltered answers, because the filter also depends on `oldVisibleFoodId`, which is
  // not in the key. Failures are not kept, so the next opening asks again.
  const candidateAnswers = new Map<string, JsonRecord>();

  function openProductActions(item: ShoppingItem) {
    // Without editable stock the actions sheet is skipped.
    if (list.get().context.isStockEditable) store.patch({ actionsItem: item });
    else void openReplacement(item);
  }

  function chooseAction(action: ProductAction) {
    const item = store.get().actionsItem;
    if (!item) return;
    // Cleared before the next step, so that the actions sheet does not stay open behind it.
    store.patch({ actionsItem: null });
    if (action === 'correctStock') stock.openInventorySheet('correct', item);
    else if (action === 'zeroStock') stock.confirmInventoryRemoval(item);
    else void openReplacement(item, { removalOnly: action === 'remove' });
  }

  async function openReplacement(item: ShoppingItem, { removalOnly = false } = {}) {
    const target = replacementTargetOf(item, removalOnly, list.get());
    // Only a refusal has a `title`. It is shown as an alert and the store stays as it was.
    if ('title' in target) return alerts.show(target.title, target.text);
    // The rounding lets 149.6 g and 150.2 g share one answer, while a new count of confirmed
    // changes leads to a new request.
    const { oldFoodId, oldVisibleFoodId, oldGrams } = target;
    // While the list waits in its tab, the profile may gain an allergy.
    const key = `${oldFoodId}|${Math.round(oldGrams)}|${countConfirmedChanges()}`;
    const candidatesOf = (answer: JsonRecord) => replacementFoodsOf(answer, [oldFoodId, oldVisibleFoodId]);
    const known = candidateAnswers.get(key);
    if (target.removalOnly) return store.patch({ ...CLOSED, target });
    if (known) return store.patch({ ...CLOSED, target, candidates: candidatesOf(known) });

    // Opens the sheet before the request, so it shows the wait.
    store.patch({ ...CLOSED, target, isLoadingCandidates: true });
    let outcome: Partial<ProductEditsState>;
    try {
      const answer = await getFoodReplacementCandidates(oldFoodId, oldGrams);
      // Kept even if the sheet has been closed meanwhile; reopening the product then needs no
      // request.
      candidateAnswers.set(key, answer);
      outcome = { candidates: candidatesOf(answer) };
    } catch (error) {
      outcome = { errorText: failureText(error, 'Не удалось загрузить варианты замены.') };
    }
    // Every opening has a target of its own.
    if (store.get().target === target) store.patch({ ...outcome, isLoadingCandidates: false });
  }

  async function applyReplacement() {
    const { target, selected, isBusy } = store.get();
    // The flag is set below before the first `await`, so the second of two quick taps ends here.
    if (!target || !selected || isBusy) return;
    store.patch({ isBusy: true, errorText: '' });
    try {
      const outcome = await replaceProduct(list, target, selected);
      if (outcome.kind === 'listOutdated') {
        // The sheet and the choice stay as they are while the list loads in the background.
        store.patch({ errorText: 'Обнови семейный список и повтори замену.' });
        void list.reload();
        return;
      }
      store.patch(CLOSED);
      // A queued change is not confirmed yet, so no success is announced.
      if (outcome.kind === 'queued') return;
      if (outcome.isBought) view.setFilter('all');
      const remark = outcome.isBought ? '\nПродукт уже отмечен купленным, поэтому открыт список «Все».' : '';
      alerts.show('Замена применена', `${target.oldFoodName} → ${selected.name}${remark}`);
    } catch (error) {
      const errorText = failureText(error, 'Не удалось применить замену.');
      // `target` and `selected` are left in place, so the same choice can be tried again.
      store.patch({ errorText });
      alerts.show('Ошибка замены', errorText);
    } finally {
      // Runs after the early returns too, so the sheet can be closed again whatever the outcome.
      store.patch({ isBusy: false });
    }
  }

  function confirmProductRemoval() {
    const { target } = store.get();
    if (!target) return;
    alerts.show(
      'Удалить продукт?',
      `Удалим «${target.oldFoodName}» из недельного рациона. Остальные неподтверждённые приёмы будут пересчитаны, чтобы закрыть дыру.`,
      [
        { text: 'Отмена', style: 'cancel' },
        { text: 'Удалить', style: 'destructive', onPress: () => void removeProduct() },
      ],
    );
  }

  async function removeProduct() {
    const { target, isBusy } = store.get();
    if (!target || isBusy) return;
    // Asks the list as it is now, since it may have changed after the sheet was opened.
    const refusal = removalRefusal(target, list.get());
    if (refusal) return alerts.show(refusal.title, refusal.text);
    // Closes the sheet and takes the lock in one patch. From here on the saving mark on the row
    // stands for the removal.
    store.patch({ ...CLOSED, isBusy: true });
    list.setSavingItem(shoppingItemKey(target.item));
    await removeFromPlan(list, target);
    list.setSavingItem(null);
    store.patch({ isBusy: false });
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    openProductActions,
    closeProductActions: () => store.patch({ actionsItem: null }),
    chooseAction,
    openReplacement,
    closeReplacement() {
      // During a write the target has to stay, for a failure is shown in its sheet.
      if (!store.get().isBusy) store.patch(CLOSED);
    },
    // Drops the choice, so a food that the new search hides cannot be applied.
    setSearch: (search: string) => store.patch({ search, selected: null }),
    select: (selected: ReplacementFood) => store.patch({ selected }),
    applyReplacement,
    confirmProductRemoval,
    removeProduct,
  };
}
