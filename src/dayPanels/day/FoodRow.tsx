/*
 * Lays out one food as a list item: a pressable body with name, amount and figures, then optional
 * buttons, then whatever the caller nests below. The texts are worked out from the raw `item` by
 * helpers, while the name comes from the caller. A press opens the detail of the whole meal with
 * this food marked as the starting one, for which the planned and hand-added foods are joined into
 * one list. The row holds no state, so being active or supplied is for the caller to decide.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { JsonRecord } from '@/lib/read';
import { getItemMacros } from '@/lib/nutrition/foodTotals';
import { AppText } from '@/ui/AppText';
import { FigureLine } from '@/ui/FigureLine';
import { FoodIcon } from '@/ui/FoodIcon';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { lines, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { ExpandedFoodPanelOptions } from '../planTab';
import type { PanelMeal } from './dayPanel';
import { formatSmartFoodAmount } from './itemAmount';
import { foodWeighingNoteText, mealItemDetailKey } from './itemFacts';

interface FoodRowProps {
  meal: PanelMeal;
  item: JsonRecord;
  /** Among the meal's planned foods, followed by those added by hand. */
  itemIndex: number;
  name: string;
  onOpenMealDetail: ExpandedFoodPanelOptions['onOpenMealDetail'];
  /** Its foods are being replaced: the row stands out and no longer leads to the meal. */
  isActive?: boolean;
  /**
   * Changes the background only. An active row overrides it, as its style comes later in the list.
   */
  isSupply?: boolean;
  /** Buttons under the text. */
  actions?: ReactNode;
  /**
   * Drawn outside the pressable body, so presses on controls in here do not open the meal.
   */
  children?: ReactNode;
}

/** A food of a meal, planned or added by hand. */
export function FoodRow({
  meal,
  item,
  itemIndex,
  name,
  onOpenMealDetail,
  isActive,
  isSupply,
  actions,
  children,
}: FoodRowProps) {
  // With large text the icon and the chevron are dropped and both lines become columns, which
  // leaves the words the full width.
  const largeText = useLargeText();
  const { kcal, protein, fat, carbs } = getItemMacros(item);
  const note = foodWeighingNoteText(item);
  const amount = formatSmartFoodAmount(item);
  // Built once for both the visible line and the spoken label, so the two cannot drift apart.
  const figures = `Б ${protein} · Ж ${fat} · У ${carbs}`;

  // `itemIndex` has to count through the joined list that is handed on here: with 3 planned foods,
  // the first one added by hand is number 3. The key and the index are sent together, both made
  // from that same number. An active row is disabled, which stops the press and hides the chevron,
  // but its buttons and children stay in use. `actions` may be `false`, hence the test before its
  // wrapper is drawn.
  return (
    <View role="listitem" style={[styles.row, isSupply && styles.supply, isActive && styles.active]}>
      <Tappable
        aria-label={`${name}, ${amount}, ${kcal} ккал, ${figures}`}
        disabled={isActive}
        onPress={() =>
          onOpenMealDetail?.({
            ...meal,
            items: [...meal.items, ...meal.handAdded],
            initialFoodKey: mealItemDetailKey(item, itemIndex),
            initialItemIndex: itemIndex,
          })
        }
        style={styles.body}
      >
        {!largeText && <FoodIcon name={name} />}
        <View style={styles.words}>
          <View style={[styles.line, largeText && styles.stacked]}>
            <AppText variant="bodyStrong" style={styles.name}>
              {name}
            </AppText>
            <AppText variant="smallStrong" tone="soft" style={styles.figures}>{`${kcal} ккал`}</AppText>
          </View>
          <View style={[styles.line, largeText ? styles.stacked : styles.wrapped]}>
            <AppText variant="small" tone="soft">
              {amount}
            </AppText>
            <FigureLine variant="meta" style={styles.figures}>
              {figures}
            </FigureLine>
          </View>
          {!!note && (
            <AppText variant="meta" tone="muted" numberOfLines={2}>
              {note}
            </AppText>
          )}
        </View>
        {!isActive && !largeText && <Icon name="chevron-right" tone="muted" size={18} />}
      </Tappable>
      {!!actions && <View style={[styles.actions, !largeText && styles.underWords]}>{actions}</View>}
      {children}
    </View>
  );
}

/**
 * Serves only as the indent of the buttons. It is not passed to `FoodIcon`, so changing it moves
 * the buttons and leaves the icon as it is.
 */
const FOOD_ICON_SIZE = 36;

/**
 * The negative margin of `actions` takes back the bottom padding of `body`; both are `space.sm`
 * and should change together.
 */
const styles = StyleSheet.create({
  row: { paddingHorizontal: space.md, borderTopWidth: 1, borderTopColor: lines.soft },
  supply: { backgroundColor: surfaces.control },
  active: { backgroundColor: surfaces.selected },
  body: { flexDirection: 'row', alignItems: 'center', gap: space.md, paddingVertical: space.sm, opacity: 1 },
  words: { flex: 1, gap: space.xxs },
  line: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between', gap: space.sm },
  wrapped: { flexWrap: 'wrap', rowGap: 0 },
  stacked: { flexDirection: 'column', gap: 0 },
  name: { flexShrink: 1 },
  figures: { flexShrink: 0, fontVariant: ['tabular-nums'] },
  actions: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', marginTop: -space.sm },
  underWords: { marginLeft: FOOD_ICON_SIZE },
});
