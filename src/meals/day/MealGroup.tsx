/*
 * Shows one meal of the day as a card: its title, the number of its products and a row for each. A
 * row gives the confirmed weight, calories and macros, then what the product adds to the tracked
 * micronutrients. The day's nutrient lines are passed down so that a product's share of the daily
 * target can be worked out.
 */
import { StyleSheet, View } from 'react-native';
import { type LoggedMeal, nutritionMacrosForItem } from '@/lib/nutrition/loggedItems';
import { firstText, type JsonRecord } from '@/lib/read';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { FoodIcon } from '@/ui/FoodIcon';
import { lines as lineColors, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { macroLine } from '../nutrients';
import { Pill, Spread } from '../pieces';
import { contributionsOf, eatenGrams, formatAmount, type NutrientLine } from './dayFigures';

/**
 * Rows are keyed by position, so the same product logged twice in a meal still gets two distinct
 * keys.
 */
export function MealGroup({ meal, lines }: { meal: LoggedMeal; lines: NutrientLine[] }) {
  return (
    <Card>
      <Spread>
        <AppText variant="eyebrow" tone="accent" role="heading" aria-level={3}>
          {meal.title}
        </AppText>
        <Pill>
          <AppText variant="meta" tone="soft">
            {meal.items.length}
          </AppText>
        </Pill>
      </Spread>
      {meal.items.map((item, position) => (
        <ProductRow key={position} item={item} lines={lines} />
      ))}
    </Card>
  );
}

function ProductRow({ item, lines }: { item: JsonRecord; lines: NutrientLine[] }) {
  // With large text the icon is left out, which leaves the full width to the name and the weight.
  const largeText = useLargeText();
  const name = firstText(item.name, 'Продукт');
  const macros = nutritionMacrosForItem(item);
  // Includes nutrients whose amount is 0, which is why it is kept beside the filtered list. A
  // product with one nutrient known as 0 has one entry here and none below, and the text says
  // there is no notable contribution. With no entry here either, it says there is no data yet.
  const known = contributionsOf(item, lines);
  const contributions = known.filter(({ amount }) => amount > 0);
  return (
    <View accessible style={styles.product}>
      <View style={styles.heading}>
        {!largeText && <FoodIcon name={name} />}
        <View style={styles.words}>
          <AppText variant="bodyStrong" numberOfLines={2}>
            {name}
          </AppText>
          <AppText variant="meta" tone="muted">{`${formatAmount(eatenGrams(item))} г подтверждено`}</AppText>
        </View>
      </View>
      <View style={styles.strip}>
        <Spread>
          <AppText variant="smallStrong" tone="accent">{`${formatAmount(macros.kcal)} ккал`}</AppText>
          <FigureLine tone="soft">{macroLine(macros, formatAmount)}</FigureLine>
        </Spread>
      </View>
      <View style={styles.contributions}>
        {contributions.map(({ id, title, color, text }) => (
          <Spread key={id}>
            <AppText variant="meta" color={color}>
              {title}
            </AppText>
            <AppText variant="meta" tone="muted">
              {text}
            </AppText>
          </Spread>
        ))}
        {contributions.length === 0 && (
          <AppText variant="meta" tone="muted">
            {known.length > 0
              ? 'Значимого вклада в отслеживаемые микронутриенты нет.'
              : 'По микронутриентам этого продукта пока нет данных.'}
          </AppText>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  product: { gap: space.sm, paddingTop: space.md, borderTopWidth: 1, borderTopColor: lineColors.soft },
  heading: { flexDirection: 'row', alignItems: 'center', gap: space.md },
  words: { flex: 1 },
  strip: {
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  contributions: { gap: space.xs, paddingHorizontal: space.md },
});
