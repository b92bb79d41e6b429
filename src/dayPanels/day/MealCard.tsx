/*
 * Puts one meal together: its title with the calories, the buttons for confirming it and for
 * composing a dish, any advice or family portion, the planned foods and those added by hand.
 * Everything shown is derived from `meal` and `options` at each render, and presses go back out
 * through the callbacks in `options`. The advice and portion blocks are components handed in
 * through `parts`, so each needs both its data and its component to appear. `readOnly` removes the
 * controls drawn here and is also passed on to the rows below.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { lines, radius, space, surfaces, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { ExpandedFoodPanelOptions } from '../planTab';
import { confirmButtonOf, dishAdviceOf, familyPortionOf, isMealInFocus, type PanelMeal } from './dayPanel';
import { HandAddedFoods } from './HandAddedFoods';
import { MealItemRow } from './MealItemRow';

interface MealCardProps {
  meal: PanelMeal;
  options: ExpandedFoodPanelOptions;
}

export function MealCard({ meal, options }: MealCardProps) {
  const { parts } = options;
  const largeText = useLargeText();
  // May exist without `advice` in it; the block is drawn only when the advice itself is there.
  // Dismissing it goes by the meal's `adviceKey`.
  const dish = dishAdviceOf(meal, options);
  const portion = familyPortionOf(meal, options);

  // The focus border is decided by the same `isMealInFocus` test that a pressed tab goes through.
  // Planned foods are keyed by position, so the same food listed twice still gives two separate
  // rows. The line about missing contents looks at planned foods alone, and can therefore stand
  // above foods added by hand.
  return (
    <View style={[styles.card, isMealInFocus(options, meal) && styles.focused]}>
      <View style={styles.heading}>
        <AppText variant="bodyStrong" role="heading" aria-level={3} style={styles.title}>
          {`${meal.mealTitle} · ${meal.kcal} ккал`}
        </AppText>
        {!options.readOnly && (
          <Button
            variant="quiet"
            compact
            label="Подробнее"
            onPress={() => options.onOpenMealDetail?.(meal)}
            style={[styles.detail, largeText && styles.underTitle]}
          />
        )}
      </View>
      {!options.readOnly && <MealActions meal={meal} options={options} />}
      {dish?.advice && parts.DishAdvice && (
        <View style={styles.part}>
          <parts.DishAdvice
            {...dish}
            onOpenRecipe={options.onOpenRecipe}
            onDismiss={() => options.onDismissDishAdvice?.(meal.adviceKey)}
            onApplyRecipePatch={options.onApplyRecipePatch}
          />
        </View>
      )}
      {portion && parts.FamilyTrainingPortion && (
        <View style={styles.part}>
          <parts.FamilyTrainingPortion {...portion} onApply={options.onApplyFamilyTrainingMemberPortion} />
        </View>
      )}
      {meal.items.length === 0 && (
        <AppText variant="small" tone="soft" style={styles.part}>
          Состав пока не задан.
        </AppText>
      )}
      <View role="list">
        {meal.items.map((item, itemIndex) => (
          <MealItemRow key={itemIndex} meal={meal} item={item} itemIndex={itemIndex} options={options} />
        ))}
      </View>
      <HandAddedFoods meal={meal} options={options} />
    </View>
  );
}

/**
 * Takes the same props as the card and is left out altogether on read-only days. The confirm
 * button gets its label and state from `confirmButtonOf`, while the dish button goes away once the
 * meal is confirmed.
 */
function MealActions({ meal, options }: MealCardProps) {
  const { items, handAdded, isConfirmed, adviceKey } = meal;
  const confirm = confirmButtonOf(meal, options);
  // A dish is suggested from planned and hand-added foods alike, so a meal with nothing planned
  // but one food added by hand can still ask for one. The joined list replaces `items` in the meal
  // that is sent; confirming sends the meal unchanged.
  const foods = [...items, ...handAdded];
  // Looked up by the meal's own key, so advice loading for one meal does not make the button of
  // another busy. A meal with no entry yet counts as not loading.
  const isAdvising = options.mealDishAdviceByKey[adviceKey]?.loading === true;
  return (
    <View style={styles.actions}>
      <ButtonRow>
        <Button
          variant={confirm.isDone ? 'success' : 'secondary'}
          icon={confirm.isDone ? 'check' : undefined}
          label={confirm.label}
          busy={confirm.isBusy}
          disabled={confirm.isDisabled}
          onPress={() => options.onConfirmMeal?.(meal)}
          style={[styles.action, confirm.isDone && styles.done]}
        />
        {!isConfirmed && (
          <Button
            variant="secondary"
            label={isAdvising ? 'Собираю…' : 'Собрать блюдо'}
            busy={isAdvising}
            disabled={foods.length === 0}
            onPress={() => options.onSuggestDishForMeal?.({ ...meal, items: foods })}
            style={styles.action}
          />
        )}
      </ButtonRow>
    </View>
  );
}

const styles = StyleSheet.create({
  card: {
    overflow: 'hidden',
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.card,
  },
  focused: { borderColor: lines.accent },
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignContent: 'center',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: TOUCH_SIZE,
    paddingLeft: space.md,
  },
  title: { flexShrink: 1 },
  detail: { paddingHorizontal: space.md },
  underTitle: { marginLeft: -space.md },
  actions: { paddingHorizontal: space.md, paddingBottom: space.md },
  action: { paddingHorizontal: space.sm },
  done: { opacity: 1 },
  part: { paddingHorizontal: space.md, paddingBottom: space.md },
});
