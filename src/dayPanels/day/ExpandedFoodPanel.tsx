/*
 * Draws the food side of an opened day from a `DayRow` and one options object. The meals are
 * derived first, the one in focus is picked out of them, and its card alone is drawn below the row
 * of tabs. No state is kept here: a pressed tab is reported through `options.onSelectMealTab`, and
 * the panel changes when new options come in. A hint about the rest of the day stands above the
 * tabs when there is one, and shares its route to the ration builder with the button in the
 * header.
 */
import { router } from 'expo-router';
import { ScrollView, StyleSheet, View } from 'react-native';
import { planDayYmd } from '@/lib/plan/planDay';
import type { DayRow } from '@/plan/state/planTabState';
import { Appear } from '@/ui/Appear';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import type { ExpandedFoodPanelOptions } from '../planTab';
import { mealInFocus, panelMealsOf, remainingDayCardOf } from './dayPanel';
import { MealCard } from './MealCard';
import { RemainingDayHint } from './RemainingDayHint';

/** One day's food in full: a tab for each meal, and the card of the one in focus. */
export function ExpandedFoodPanel({ day, options }: { day: DayRow; options: ExpandedFoodPanelOptions }) {
  const meals = panelMealsOf(day, options);
  // Picked from the same `meals` that feed the tabs, so the selected tab and the card speak of one
  // meal. Without a meal in focus, a line of text takes the place of both.
  const focused = mealInFocus(meals, options);
  const hint = remainingDayCardOf(day, options);
  const openRationBuilder = () =>
    router.push({ pathname: '/plan/ration-builder', params: { ymd: planDayYmd(day) } });

  // Keying `Appear` by the meal's index mounts the card afresh when the focus moves, so local
  // state inside it is not carried over to another meal. The value of a pressed tab also serves as
  // a position in `meals` to find the slot, and '' is sent when nothing stands there.
  return (
    <View style={styles.panel}>
      <View style={styles.header}>
        <AppText variant="eyebrow" tone="accent" role="heading" aria-level={2}>
          ЕДА
        </AppText>
        {!options.readOnly && (
          <View style={styles.links}>
            <Button
              variant="quiet"
              compact
              label="Собери рацион"
              onPress={openRationBuilder}
              style={styles.link}
            />
            <Button
              variant="quiet"
              compact
              label="Мои продукты"
              onPress={() => router.push({ pathname: '/plan/food-library', params: { tab: 'foods' } })}
              style={styles.link}
            />
          </View>
        )}
      </View>
      {hint && (
        <RemainingDayHint
          {...hint}
          onRebalance={options.onApplyRemainingMealRebalance}
          onRebuild={openRationBuilder}
        />
      )}
      {focused ? (
        <>
          <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.tabs}>
            <View style={styles.wide}>
              <Segmented
                tabs
                snug
                label="Приём пищи"
                options={meals.map(({ mealIndex, mealTitle }) => ({ value: mealIndex, label: mealTitle }))}
                selected={focused.mealIndex}
                onPress={(mealIndex) =>
                  options.onSelectMealTab?.({ mealIndex, mealSlot: meals[mealIndex]?.mealSlot ?? '' })
                }
              />
            </View>
          </ScrollView>
          <Appear key={focused.mealIndex}>
            <MealCard meal={focused} options={options} />
          </Appear>
        </>
      ) : (
        <AppText variant="small" tone="soft">
          API пока не отдал meals[] для этого дня.
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.md },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'space-between' },
  links: { flexDirection: 'row', flexWrap: 'wrap', maxWidth: '100%' },
  link: { paddingHorizontal: space.sm },
  tabs: { flexGrow: 1 },
  wide: { flexGrow: 1 },
});
