import { clock, HOUR_MS } from '@/lib/clock';
import { createStore } from '@/lib/createStore';
import { boundedMutationRequestId } from '@/lib/mutationRequestId';
import { parseTypedNumber } from '@/lib/numbers';
import { firstText, type JsonRecord, readRecords, readText, readWholeNumber } from '@/lib/read';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { alerts } from '@/platform/alerts';
import { inventoryErrorText } from '../inventoryErrorText';
import type { ShoppingList } from '../list/createShoppingList';
import type { ListView } from '../listView';
import { createCatalogSearch, NO_SEARCH, type SearchOutcome } from './catalogSearch';
import { patchInventoryBalance } from './inventoryBalance';
import {
  amountInUnit,
  type InventoryProductChoice,
  productChoice,
  readGrams,
  type StockUnit,
} from './stockProduct';
import { stockWrites } from './stockWrites';

type StockMode = 'add' | 'correct' | 'restock';

export type StockForm = SearchOutcome & {
  mode: StockMode;
  item: ShoppingItem | null;
  searchText: string;
  product: InventoryProductChoice | null;
  quantityText: string;
  /** What the filled-in quantity was rounded from, until the member types. */
  untouchedGrams: number | null;
  unit: StockUnit;
};

type StockState = { sheet: StockForm | null; isSaving: boolean };

export type Stock = ReturnType<typeof createStock>;

/** Later on, the same amount of the same food has been bought once more. */
const REPEATED_WITHIN_MS = HOUR_MS;

/** The food at home: adding to it, correcting it and zeroing it. */
export function createStock({ list, view }: { list: ShoppingList; view: ListView }) {
  const store = createStore<StockState>({ sheet: null, isSaving: false });
  const catalog = createCatalogSearch(changeSheet);
  /**
   * When each addition without an answer was first sent. Its repeat keeps the id, or it would be added twice: also
   * from a sheet that was closed and opened again.
   */
  const firstSentAt = new Map<string, number>();

  function changeSheet(fields: Partial<StockForm>) {
    const { sheet } = store.get();
    if (sheet) store.patch({ sheet: { ...sheet, ...fields } });
  }

  function dropSheet() {
    catalog.cancel();
    store.patch({ sheet: null });
  }

  function stockWeek() {
    const { list: shown, context } = list.get();
    const week_index = readWholeNumber(shown?.week_index) ?? context.routeWeekIndex;
    return { week_key: firstText(shown?.week_key, shown?.week_start_ymd), week_index };
  }

  function openInventorySheet(mode: StockMode, item: ShoppingItem | null = null) {
    const { context, isAwaitingAmounts } = list.get();
    if (store.get().isSaving) return;
    if (!context.isStockEditable)
      return alerts.show('Запас', 'Общий запас может менять только глава группы.');
    if (isAwaitingAmounts) {
      return alerts.show(
        'Список обновляется',
        'Изменение запаса будет доступно после обновления количества.',
      );
    }

    const product = item?.food_id ? productChoice(item, item.inventory_unit_contract) : null;
    const untouchedGrams = mode === 'correct' ? readGrams(item?.inventory_available_grams) : null;
    const quantityText = product && untouchedGrams !== null ? amountInUnit(product, untouchedGrams) : '';
    const unit = product?.defaultUnit ?? 'g';
    store.patch({
      sheet: { ...NO_SEARCH, mode, item, searchText: '', product, quantityText, untouchedGrams, unit },
    });
  }

  function setSearchText(searchText: string) {
    changeSheet({ searchText });
    catalog.search(searchText);
  }

  /** An amount that was filled in stays the same; a typed number is the member's own. */
  function setUnit(unit: StockUnit) {
    const { product, untouchedGrams } = store.get().sheet ?? {};
    changeSheet(
      product && untouchedGrams
        ? { unit, quantityText: amountInUnit(product, untouchedGrams, unit) }
        : { unit },
    );
  }

  function selectInventoryProduct(found: JsonRecord) {
    const product = productChoice(found, found.unit_contract);
    catalog.cancel();
    changeSheet({ product, unit: product.defaultUnit, quantityText: '', errorText: '', isSearching: false });
  }

  async function write(foodId: string, send: () => Promise<JsonRecord | null>) {
    const { mode } = list.get();
    store.patch({ isSaving: true });
    try {
      const [balance] = readRecords((await send())?.balances);
      // The other mode's list has a stock of its own.
      if (balance && list.get().mode === mode) {
        list.changeList((shown) => patchInventoryBalance(shown, foodId, balance));
      }
      firstSentAt.clear();
      dropSheet();
    } finally {
      store.patch({ isSaving: false });
      // Also after a failure: without an answer the stock may have changed all the same.
      void list.reload({ refreshing: true });
    }
  }

  async function saveInventory() {
    const { sheet, isSaving } = store.get();
    if (!sheet || isSaving) return;
    const { context, isAwaitingAmounts } = list.get();
    const { mode, product } = sheet;
    const { quantity, unit } = enteredAmount(sheet);
    const week = stockWeek();
    const say = (errorText: string) => changeSheet({ errorText });
    if (isAwaitingAmounts) return say('Список ещё обновляет количество после изменения рациона.');
    if (!product) return say('Выбери продукт.');
    if (quantity <= 0) return say('Укажи количество больше нуля.');
    if (!week.week_key || !(context.hasActiveFamily || context.userId)) {
      return say('Обнови список и попробуй ещё раз.');
    }

    const entry = { ...week, food_id: product.foodId, quantity, unit };
    const earlierAt = firstSentAt.get(JSON.stringify(entry)) ?? 0;
    const sentAt = clock.now() - earlierAt < REPEATED_WITHIN_MS ? earlierAt : clock.now();
    if (mode !== 'correct') firstSentAt.set(JSON.stringify(entry), sentAt);
    const request_id = requestId('food_inventory', entry.week_key, entry.food_id, mode, sentAt);
    const send = stockWrites(context)[mode === 'correct' ? 'correct' : 'add'];
    say('');
    try {
      await write(entry.food_id, () => send({ ...entry, request_id }));
      view.setFilter('all');
    } catch (error) {
      say(inventoryErrorText(error));
    }
  }

  async function removeInventory(item: ShoppingItem) {
    const { context, isAwaitingAmounts } = list.get();
    if (isAwaitingAmounts) {
      return alerts.show(
        'Список обновляется',
        'Удаление из запаса будет доступно после обновления количества.',
      );
    }
    const food_id = readText(item.food_id);
    const week = stockWeek();
    if (!week.week_key || !food_id) return;

    const request_id = requestId('food_inventory_remove', week.week_key, food_id, clock.now());
    try {
      await write(food_id, () => stockWrites(context).remove({ ...week, food_id, request_id }));
    } catch (error) {
      alerts.show('Запас', inventoryErrorText(error));
    }
  }

  function confirmInventoryRemoval(item: ShoppingItem) {
    alerts.show(
      'Удалить из запаса?',
      `Доступный остаток «${firstText(item.name, 'продукта')}» станет нулевым. Уже съеденные приёмы и история покупок сохранятся.`,
      [
        { text: 'Отмена', style: 'cancel' },
        { text: 'Удалить', style: 'destructive', onPress: () => void removeInventory(item) },
      ],
    );
  }

  return {
    get: store.get,
    subscribe: store.subscribe,
    openInventorySheet,
    closeInventorySheet() {
      if (!store.get().isSaving) dropSheet();
    },
    setSearchText,
    selectInventoryProduct,
    dropProduct: () => changeSheet({ product: null, errorText: '' }),
    setQuantityText: (quantityText: string) =>
      changeSheet({ quantityText, untouchedGrams: null, errorText: '' }),
    setUnit,
    saveInventory,
    confirmInventoryRemoval,
  };
}

/** 1250 g are filled in as «1,3» kg; saved untouched, they must stay 1250 g. */
function enteredAmount({ quantityText, untouchedGrams, unit }: StockForm) {
  if (untouchedGrams) return { quantity: untouchedGrams, unit: 'g' as const };
  return { quantity: parseTypedNumber(quantityText) ?? 0, unit };
}

function requestId(prefix: string, ...parts: (string | number)[]) {
  return boundedMutationRequestId(prefix, [prefix, ...parts].join(':'));
}
