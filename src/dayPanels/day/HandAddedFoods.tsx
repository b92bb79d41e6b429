/*
 * Lists the foods added to a meal by hand, each with a button to remove it, and ends with either
 * the form for adding another or the button that opens that form. Removing, adding and opening are
 * callbacks in `options`, and so are the flags for work under way, so this block only mirrors
 * state kept elsewhere. Read-only days show the foods without any way to change them.
 */
import { StyleSheet, View } from 'react-native';
import { firstText, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { lines, space } from '@/ui/theme';
import type { ExpandedFoodPanelOptions } from '../planTab';
import type { PanelMeal } from './dayPanel';
import { FoodRow } from './FoodRow';

/** What the member has added to the meal, and the way to add more. */
export function HandAddedFoods({ meal, options }: { meal: PanelMeal; options: ExpandedFoodPanelOptions }) {
  const { items, handAdded, mealSlot } = meal;
  const { readOnly, nutritionPosting, nutritionLogLoading, nutritionLogErr, parts } = options;
  // One flag and one slot are shared by the meals of the day, so the form opens under the meal
  // whose slot matches, and the others keep their button.
  const isFormOpen = options.openAddNutrition && options.activeAddNutritionMealSlot === mealSlot;
  // Nothing to show and nothing to do. This also leaves out the loading and error lines below.
  if (readOnly && handAdded.length === 0) return null;

  // If the form is open but `parts` supplies no `AddFoodForm`, the button is shown instead, so the
  // block does not end in a gap. `nutritionPosting` disables the remove button on every row, not
  // just on the one being removed.
  return (
    <View style={styles.block}>
      {handAdded.length > 0 && (
        <AppText variant="smallStrong" tone="muted" role="heading" aria-level={4} style={styles.inset}>
          Добавлено вручную
        </AppText>
      )}
      {handAdded.map((item, position) => {
        const name = firstText(item.name, 'Продукт');
        // Numbering goes on from the planned foods, because `FoodRow` opens the detail with both
        // lists joined: after 4 planned foods, the second one here gets 5. The position stands in
        // as key when an item has no usable id.
        return (
          <FoodRow
            key={firstText(item.id, position)}
            meal={meal}
            item={item}
            itemIndex={items.length + position}
            name={name}
            onOpenMealDetail={options.onOpenMealDetail}
            actions={
              !readOnly && (
                <Button
                  variant="quiet"
                  compact
                  icon="trash-can-outline"
                  label="Удалить"
                  aria-label={`Удалить: ${name}`}
                  disabled={nutritionPosting}
                  onPress={() => options.onRemoveNutritionItem?.(readText(item.id))}
                  style={styles.action}
                />
              )
            }
          />
        );
      })}
      {!readOnly &&
        (isFormOpen && parts.AddFoodForm ? (
          <View style={styles.inset}>
            <parts.AddFoodForm meal={meal} />
          </View>
        ) : (
          <Button
            variant="quiet"
            compact
            icon="plus"
            label="Добавить продукт"
            onPress={() => options.onOpenAddNutrition?.(meal)}
            style={styles.opener}
          />
        ))}
      {nutritionLogLoading && (
        <AppText variant="small" tone="muted" role="status" style={styles.inset}>
          Загружаю добавленные продукты…
        </AppText>
      )}
      {!!nutritionLogErr && (
        <AppText variant="small" tone="danger" role="alert" style={styles.inset}>
          {nutritionLogErr}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: space.xs, paddingVertical: space.sm, borderTopWidth: 1, borderTopColor: lines.accent },
  inset: { paddingHorizontal: space.md },
  action: { paddingHorizontal: space.sm },
  opener: { paddingHorizontal: space.md },
});
