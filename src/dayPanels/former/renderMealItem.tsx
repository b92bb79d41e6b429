/*
 * Draws one planned food of a meal in one of two shapes. A food with a supply link is a row that
 * opens the supply page; another shows its texts and, where it may be replaced, a button. That
 * button hands the food and its places to the actions, and once the state names this row as the
 * target, the replacement panel stands in for the button. Both shapes share ItemTexts.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { formatNumber } from '@/lib/numbers';
import { numFood } from '@/lib/nutrition/macros';
import { firstText, type JsonRecord, readText } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { FigureLine } from '@/ui/FigureLine';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces } from '@/ui/theme';
import { dayItemMacros, macroLine } from './foodChoice';
import { canReplaceMealItem, getFoodId, getFoodSupplyLink, isSupplement } from './createFoodReplacement';
import type { ShownMeal } from './formerDayState';
import type { DayProps } from './NutritionCard';
import { ReplacementPanel } from './ReplacementPanel';

interface MealItemInput extends DayProps, Pick<ShownMeal, 'meal' | 'mealIndex'> {
  it: JsonRecord;
  /** Its place in the meal. */
  ii: number;
}

/**
 * The element brings its own key, the place in the meal, so results can go straight into a list.
 */
export function renderMealItem({ it, ii, meal, mealIndex, state, actions }: MealItemInput) {
  // Tested first, so a supplied food never offers a replacement.
  if (getFoodSupplyLink(it))
    return (
      <Tappable
        key={ii}
        role="link"
        onPress={() => openMealItemLink(it, state.address.day)}
        style={styles.supplied}
        pressedStyle={styles.lit}
      >
        <View style={styles.texts}>
          <ItemTexts item={it} />
        </View>
        <AppText variant="smallStrong" tone="accent">
          Снабжение
        </AppText>
        <Icon name="chevron-right" tone="accent" />
      </Tappable>
    );

  const { foodReplacementTarget: target, foodReplacementPosting, dayIndex } = state;
  // Places repeat from day to day, so the day is compared too. The food id closes the panel when
  // the same place comes to hold another food. With no target the first comparison sets undefined
  // against a number and the rest isn't read.
  const isTarget =
    target?.dayIndex === dayIndex &&
    target.mealIndex === mealIndex &&
    target.itemIndex === ii &&
    target.oldFoodId === getFoodId(it);
  // The swap button is disabled on every row while one replacement is being posted, not just on
  // the row concerned.
  return (
    <View key={ii} style={styles.item}>
      <View style={styles.line}>
        <View style={styles.texts}>
          <ItemTexts item={it} />
        </View>
        {canReplaceMealItem(it) && !isTarget && (
          <Button
            variant="quiet"
            compact
            label="Заменить"
            aria-label={`Заменить: ${nameOf(it)}`}
            disabled={foodReplacementPosting}
            style={styles.swap}
            onPress={() => actions.handleFoodReplacementPress({ meal, mealIndex, item: it, itemIndex: ii })}
          />
        )}
      </View>
      {isTarget && <ReplacementPanel target={target} state={state} actions={actions} />}
    </View>
  );
}

const nameOf = ({ name, title }: JsonRecord) => firstText(name, title, 'Без названия');

/**
 * A food of 50 g reads "• name — 50 г", with a no-break space that keeps the unit beside its
 * figure. Zero grams leave out the dash and the figure. An empty phase label or note is dropped,
 * so it leaves no blank line.
 */
function ItemTexts({ item }: { item: JsonRecord }) {
  const grams = numFood(item.grams);
  return (
    <>
      <AppText tone={isSupplement(item, 'kind', 'role') ? 'muted' : 'text'}>
        {`• ${nameOf(item)}${grams ? ` — ${formatNumber(grams)}\u00a0г` : ''}`}
      </AppText>
      <FigureLine style={styles.detail}>{macroLine(dayItemMacros(item))}</FigureLine>
      {[readText(item.phase_label), readText(item.note)].filter(Boolean).map((line, place) => (
        <AppText key={place} variant="meta" tone="muted" style={styles.detail}>
          {line}
        </AppText>
      ))}
    </>
  );
}

/**
 * Sends along the day from the address and the nutrition section, so that the supply page knows
 * where to return to. Route parameters are text, hence String(day).
 */
function openMealItemLink(item: JsonRecord, day: number) {
  const link = getFoodSupplyLink(item);
  // The row is drawn only for a food with a link, but the link is read again here and may be
  // absent by its type.
  if (!link) return;
  router.push({
    pathname: '/(tabs)/supply/[id]',
    params: { id: link.programId, from: 'plan', returnDay: String(day), returnSection: 'nutrition' },
  });
}

const styles = StyleSheet.create({
  item: { gap: space.sm },
  // A button that finds no room beside the food goes under it.
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end' },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 180, gap: space.xxs },
  // Its words end where the card's other lines do.
  swap: { marginRight: -space.lg },
  detail: { paddingLeft: space.md },
  supplied: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
    borderRadius: radius.control,
  },
  lit: { backgroundColor: surfaces.selected },
});
