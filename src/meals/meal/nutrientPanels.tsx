/*
 * Draws nutrient amounts in three ways: the meal against its references, one product against the
 * meal, and the products against each other by calories. The first two take the same metric shape,
 * but `target` is a reference in one and the meal's own amount in the other. In both, a null value
 * is written out as missing data, while a zero is shown as a number.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { isOverGoal } from '@/ui/isOverGoal';
import { ProgressBar } from '@/ui/ProgressBar';
import { useTextScale } from '@/ui/textScale';
import { space } from '@/ui/theme';
import { NUTRIENTS } from '../nutrients';
import { Dotted, Heading, Spread } from '../pieces';
import { Rail } from '../Rail';
import { fmt, pct } from './amounts';
import type { Product } from './mealItems';
import type { MealMetric, MealMetrics } from './mealMetrics';

/**
 * Stands for null alone; a known 0 goes through `fmt` like other amounts.
 */
const NO_DATA = 'нет данных';

export function NutrientCard({ metrics }: { metrics: MealMetrics }) {
  // Lines follow the order of the record's keys, which `mealMetrics` builds from `NUTRIENT_IDS`.
  return (
    <Card variant="instrument">
      <Heading title="Анализ питательных веществ" hint="по текущим продуктам" />
      {Object.values(metrics).map((metric) => (
        <NutrientLine key={metric.id} {...metric} />
      ))}
    </Card>
  );
}

function NutrientLine({ title, value, unit, target, color, limited }: MealMetric) {
  // The width grows with the text size, so that the rails of all lines end at the same place
  // whether the percent has one digit or three. It is a minimum: a longer text may still take
  // more.
  const percentWidth = 36 * useTextScale();
  // Only a nutrient whose reference is an upper limit gets the arrow; much protein, say, is not
  // marked. The null is read as 0 just for this comparison and is still shown as missing.
  const isOver = limited && isOverGoal(value ?? 0, target);
  return (
    <View accessible>
      <Spread>
        <Dotted color={color}>{title}</Dotted>
        <AppText variant="small" tone={value === null ? 'muted' : 'soft'}>
          {isOver && <AppText tone="danger">{'↑ '}</AppText>}
          {value === null ? NO_DATA : `${fmt(value)} ${unit} / ${fmt(target)}`}
        </AppText>
      </Spread>
      <View style={styles.row}>
        <View style={styles.rest}>
          <Rail current={value} target={target} color={color} overflowRisk={limited} />
        </View>
        <AppText variant="meta" color={color} style={[styles.percent, { minWidth: percentWidth }]}>
          {value === null ? '—' : `${pct(value, target)}%`}
        </AppText>
      </View>
    </View>
  );
}

/** `metrics` are one product's, each against the meal's amount. */
export function ProductContributionPanel({ metrics }: { metrics: MealMetric[] }) {
  // Expects the result of `productMetrics`; metrics of a whole meal would turn the shares into
  // percents of a reference.
  return (
    <View style={styles.panel}>
      <Heading variant="bodyStrong" title="Личный вклад" hint="доля в этом приёме" />
      {metrics.map((metric) => (
        <ProductContributionLine key={metric.id} {...metric} />
      ))}
    </View>
  );
}

/**
 * Leaves `limited` out: the target here is what the whole meal holds, not a limit to exceed, so
 * there is no arrow and no overflow risk on the rail.
 */
function ProductContributionLine({ title, value, unit, target, color }: MealMetric) {
  return (
    <View accessible>
      <Spread>
        <Dotted color={color} variant="small">
          {title}
        </Dotted>
        <AppText variant="small" tone={value === null ? 'muted' : 'soft'}>
          {value === null ? NO_DATA : `${fmt(value)} ${unit} · ${pct(value, target)}%`}
        </AppText>
      </Spread>
      <Rail current={value} target={target} color={color} />
    </View>
  );
}

export function ContributionCard({ products }: { products: Product[] }) {
  // The product with the most calories sets the full length: with 300 and 150 kcal the bars stand
  // at 300 of 300 and 150 of 300. The 1 keeps the maximum above 0 when there are no products or
  // none has calories.
  const mostKcal = Math.max(1, ...products.map(({ macros }) => macros.kcal));
  return (
    <Card title="Вклад продуктов">
      {products.length === 0 && (
        <AppText variant="small" tone="muted">
          Вклад появится после добавления продуктов.
        </AppText>
      )}
      {products.map(({ rowKey, name, macros: { kcal } }) => (
        <View key={rowKey} style={styles.bar}>
          <Spread>
            <AppText variant="small" numberOfLines={1}>
              {name}
            </AppText>
            <AppText variant="small" tone="soft">{`${fmt(kcal)} ккал`}</AppText>
          </Spread>
          <ProgressBar
            value={kcal}
            max={mostKcal}
            color={NUTRIENTS.kcal.color}
            label={`${name}: ${fmt(kcal)} ккал`}
          />
        </View>
      ))}
    </Card>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  rest: { flex: 1 },
  percent: { textAlign: 'right' },
  panel: { gap: space.sm },
  bar: { gap: space.xs },
});
