/*
 * Wraps `FoodRow` for a planned food and decides which of its three actions apply: replacing it,
 * editing its grams, opening its supply. Each decision combines the state of the day and the meal
 * with a test on the item itself. When this very food is the replacement target in `options`, the
 * row turns active and the picker opens beneath it. The target is held outside, so the row opens
 * and closes as `options` change.
 */
import { StyleSheet, View } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { foodPrimaryDisplayName } from '@/plan/food/foodNames';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { space, surfaces } from '@/ui/theme';
import type { ExpandedFoodPanelOptions } from '../planTab';
import type { PanelMeal } from './dayPanel';
import { FoodRow } from './FoodRow';
import {
  canEditDayFoodItemGrams,
  canReplaceDayFoodItem,
  foodIdOf,
  getFoodSupplyLink,
  isSameDayFoodReplacementTarget,
} from './itemFacts';
import { ReplacementPicker } from './ReplacementPicker';

interface MealItemRowProps {
  meal: PanelMeal;
  item: JsonRecord;
  itemIndex: number;
  options: ExpandedFoodPanelOptions;
}

/** A planned food. */
export function MealItemRow({ meal, item, itemIndex, options }: MealItemRowProps) {
  const { day, mealIndex, isConfirmed } = meal;
  // Confirming a meal freezes its planned foods: replacing, editing grams and the open picker all
  // depend on this.
  const isEditable = !options.readOnly && !isConfirmed;
  const name = foodPrimaryDisplayName(item);
  // The meal's fields together with the food and its position, as one value for the grams editor.
  const place = { ...meal, item, itemIndex };
  // Position alone would not do, since the food at that place may have changed since the target
  // was set; the id of the food now standing there is therefore given as well.
  const isActive =
    isEditable &&
    isSameDayFoodReplacementTarget({
      target: options.foodReplacementTarget,
      day,
      mealIndex,
      itemIndex,
      oldFoodId: foodIdOf(item),
    });
  // Does not look at `isConfirmed`: the supply of a food can still be opened after its meal has
  // been confirmed.
  const isSupply = !options.readOnly && getFoodSupplyLink(item) !== null;
  const canReplace = isEditable && canReplaceDayFoodItem(item);
  const canEditGrams = isEditable && canEditDayFoodItemGrams(item);

  // With none of the three actions, `actions` is `false` and `FoodRow` draws no row of buttons.
  // The picker takes its search state and callbacks straight from `options`; `oldFoodName` comes
  // after the spread so that it wins. `||` makes an empty name in the target fall back to the
  // current name, which `??` would not do.
  return (
    <FoodRow
      meal={meal}
      item={item}
      itemIndex={itemIndex}
      name={name}
      onOpenMealDetail={options.onOpenMealDetail}
      isActive={isActive}
      isSupply={isSupply}
      actions={
        (canReplace || canEditGrams || isSupply) && (
          <>
            {canReplace && (
              <IconButton
                icon="dots-vertical"
                tone={isActive ? 'text' : 'danger'}
                label={`Заменить: ${name}`}
                aria-expanded={isActive}
                disabled={options.foodReplacementPosting}
                onPress={() => options.onReplaceFood?.({ day, meal: meal.meal, mealIndex, item, itemIndex })}
                style={isActive && styles.chosen}
              />
            )}
            {canEditGrams && (
              <Button
                variant="quiet"
                compact
                icon="scale-bathroom"
                label="Граммы"
                aria-label={`Граммы: ${name}`}
                disabled={options.nutritionPosting}
                onPress={() => options.onEditMealItemGrams?.(place)}
                style={styles.action}
              />
            )}
            {isSupply && (
              <Button
                variant="quiet"
                compact
                icon="cube-outline"
                label="Снабжение"
                aria-label={`Снабжение: ${name}`}
                onPress={() => options.onOpenSupply?.(item, day)}
                style={styles.action}
              />
            )}
          </>
        )
      }
    >
      {isActive && (
        <View style={styles.picker}>
          <ReplacementPicker {...options} oldFoodName={options.foodReplacementTarget?.oldFoodName || name} />
        </View>
      )}
    </FoodRow>
  );
}

const styles = StyleSheet.create({
  action: { paddingHorizontal: space.sm },
  chosen: { backgroundColor: surfaces.danger },
  picker: { paddingTop: space.sm, paddingBottom: space.md },
});
