/*
 * Shows what the shown week takes, and lets a member tick it off or ask for a replacement. Rows
 * built from the week's days and from the shopping list are merged for the chosen view, and each
 * is paired with the list row that carries its mark. Marks go to the shopping list, whose new
 * state returns through the tab's subscription; taking them back asks first. A replacement is only
 * handed on to onReplaceFood.
 */
import { useMemo, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { readRecords } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { Icon } from '@/ui/Icon';
import { Loading } from '@/ui/Loading';
import { RefreshFailure } from '@/ui/RefreshFailure';
import { Segmented } from '@/ui/Segmented';
import { Tappable } from '@/ui/Tappable';
import { space } from '@/ui/theme';
import type { FoodReplacementPress, PanelsPlanTab } from '../planTab';
import { buildWeeklyProductList } from './buildWeeklyProductList';
import type { PlanShoppingList } from './createPlanShoppingList';
import { listReplacements } from './listReplacements';
import { ProductRow } from './ProductRow';
import {
  type ShoppingProductRow,
  shoppingListProductRows,
  weeklyProductsForView,
} from './weeklyProductsForView';

interface WeeklyProductsProps {
  tab: PanelsPlanTab;
  shopping: PlanShoppingList;
  onReplaceFood: (press: FoodReplacementPress) => void;
}

/**
 * The values are those that viewMode holds, so a renamed one has to change there too.
 */
const MODES = [
  { value: 'mine', label: 'Мои' },
  { value: 'family', label: 'Семья' },
] as const;

/** What the shown week takes, and what of it has been bought. */
export function WeeklyProducts({ tab, shopping, onReplaceFood }: WeeklyProductsProps) {
  // The subscription is the tab's while the snapshot is the shopping list's, so a change to the
  // list redraws this only if the tab's listeners are told of it. get must return the same object
  // while nothing has changed, or React would render over and over.
  const { isWeeklyProductsOpen: isOpen } = useSyncExternalStore(tab.subscribe, shopping.get);
  return (
    <Card contentStyle={styles.card}>
      <Tappable
        aria-expanded={isOpen}
        style={styles.opener}
        onPress={() => shopping.setWeeklyProductsOpen(!isOpen)}
      >
        <AppText variant="subheading" style={styles.fill}>
          Продукты недели
        </AppText>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" />
      </Tappable>
      {isOpen && (
        <Appear style={styles.content}>
          <Products tab={tab} shopping={shopping} onReplaceFood={onReplaceFood} />
        </Appear>
      )}
    </Card>
  );
}

function Products({ tab, shopping, onReplaceFood }: WeeklyProductsProps) {
  const tabState = useSyncExternalStore(tab.subscribe, tab.get);
  // The tab's weekRows are days and are renamed here, because weekRows below means the products
  // built from them.
  const { weekRows: days, familyState } = tabState;
  const state = useSyncExternalStore(tab.subscribe, shopping.get);
  const { list, viewMode, errorText, isLoading, isSavingAll } = state;
  const hasActiveFamily = hasActiveNutritionFamilyFromState(familyState);
  const weekRows = useMemo(() => buildWeeklyProductList(days), [days]);
  const listRows = useMemo(() => shoppingListProductRows(list), [list]);
  const rows = useMemo(
    () => weeklyProductsForView({ hasActiveFamily, viewMode, list, listRows, weekRows }),
    [hasActiveFamily, viewMode, list, listRows, weekRows],
  );
  // Gives a function that finds the press for a row. Where it finds none, the row's actions are
  // disabled.
  const pressFor = useMemo(() => listReplacements(tabState, viewMode), [tabState, viewMode]);
  // Counted over the shopping list, not over the rows shown, since a row from the menu may have no
  // mark at all.
  const boughtCount = listRows.filter(({ is_purchased }) => is_purchased).length;
  // Also true for an empty list, 0 of 0, but the summary isn't drawn then.
  const isAllBought = boughtCount === listRows.length;

  // Loading and empty texts appear only while there are no rows, so a reload doesn't hide what is
  // already shown. An error holds back the empty text, so that a failure isn't taken for a week
  // without products.
  return (
    <>
      {hasActiveFamily && (
        <Segmented label="Чьи продукты" options={MODES} selected={viewMode} onPress={shopping.setViewMode} />
      )}
      {!!errorText && <RefreshFailure text={errorText} onRetry={shopping.loadPlanShoppingList} />}
      {listRows.length > 0 && (
        <View style={styles.summary}>
          <AppText variant="small" tone="muted" style={styles.count}>
            {`Куплено ${boughtCount} из ${listRows.length}`}
          </AppText>
          <Button
            variant="quiet"
            compact
            label={isAllBought ? 'Снять отметки' : 'Отметить всё'}
            busy={isSavingAll}
            style={styles.all}
            onPress={() => markAll(shopping, !isAllBought)}
          />
        </View>
      )}
      {rows.length === 0 && isLoading && <Loading text="Загружаю продукты…" />}
      {rows.length === 0 && !isLoading && !errorText && (
        <AppText tone="muted">На этой неделе продуктов пока нет.</AppText>
      )}
      <View>
        {rows.map((row) => {
          // A row with `raw` came from the shopping list and carries its own mark. A menu row has
          // to look for the list row that stands for it.
          const bought = 'raw' in row ? row : listRows.find((listRow) => isBoughtFor(listRow, row.id));
          const press = bought && pressFor(row, bought);
          // The unit is part of the key because one food may be listed in two units.
          return (
            <ProductRow
              key={`${row.id} ${row.unit}`}
              row={row}
              bought={bought}
              isSaving={bought?.item_key === state.savingItemKey}
              onMark={markOne}
              onReplace={press ? () => onReplaceFood(press) : null}
            />
          );
        })}
      </View>
    </>
  );

  // Marking goes out at once. Unmarking empties the stock, so it is done only after the member
  // confirms.
  function markOne(row: ShoppingProductRow) {
    const toggle = () => shopping.togglePlanShoppingItemPurchased(row);
    if (!row.is_purchased) return void toggle();
    confirmTakingBack(`Остаток «${row.name || 'продукта'}» станет нулевым.`, toggle);
  }
}

/** The menu's rows have no marks of their own. Boiled rice has the mark of the dry rice that it is made of. */
function isBoughtFor({ food_id, sources }: ShoppingProductRow, plannedId: string): boolean {
  // Compares the list row's own food first, then the planned foods it was made from, so one list
  // row may carry the mark for several menu rows.
  return food_id === plannedId || readRecords(sources).some((source) => source.plan_food_id === plannedId);
}

/**
 * The same rule for the whole list: setting marks needs no question, clearing them does.
 */
function markAll(shopping: PlanShoppingList, isPurchased: boolean) {
  const set = () => shopping.setPlanShoppingItemsPurchased(isPurchased);
  if (isPurchased) return void set();
  confirmTakingBack('Остаток всех продуктов списка станет нулевым.', set);
}

/**
 * takeBack runs only from the destructive button. Cancel has no handler, so it leaves everything
 * as it was.
 */
function confirmTakingBack(consequence: string, takeBack: () => unknown) {
  alerts.show(
    'Убрать из доступного запаса?',
    `${consequence} История покупок и уже подтверждённые приёмы сохранятся.`,
    [
      { text: 'Отмена', style: 'cancel' },
      { text: 'Убрать', style: 'destructive', onPress: () => void takeBack() },
    ],
  );
}

/**
 * The card has no padding of its own, so the opener can be pressed right up to the edges; the
 * opener and the content each bring theirs.
 */
const styles = StyleSheet.create({
  card: { gap: 0, padding: 0 },
  opener: { flexDirection: 'row', alignItems: 'center', gap: space.md, padding: space.lg },
  fill: { flex: 1 },
  content: { gap: space.md, padding: space.lg, paddingTop: 0 },
  summary: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', marginVertical: -space.xs },
  count: { flexGrow: 1 },
  // Its label, not its touch area, lines up with what stands above and below.
  all: { marginHorizontal: -space.lg },
});
