/*
 * Fills an open product row: first what the product contributes to the meal, then advice about the
 * food. The insight is looked up by the product's key; where there is none, the state of the
 * request decides which notice takes its place. Most advice sections end in Note, which draws
 * nothing for an empty text, so a sparse insight simply gives a shorter panel.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Divider } from '@/ui/Divider';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { NUTRIENT_IDS, NUTRIENTS } from '../nutrients';
import { Dotted, Pill } from '../pieces';
import { fmt } from './amounts';
import type { MealInsightsState } from './createMealInsights';
import type { FoodInsight } from './foodInsightsClient';
import { FoodResponsePanel } from './FoodResponsePanel';
import type { Product } from './mealItems';
import { type MealMetrics, productMetrics } from './mealMetrics';
import { Note } from './Note';
import { ProductContributionPanel } from './nutrientPanels';

/**
 * Applies to each section separately; bullets past it are dropped without a sign.
 */
const MAX_BULLETS = 4;
const MAX_MICRONUTRIENTS = 8;

/**
 * Takes the insights state as it is, so the screen can spread it into the props.
 */
type ProductDetailsProps = MealInsightsState & { product: Product; metrics: MealMetrics };

export function ProductDetails({ product, metrics, insights, request }: ProductDetailsProps) {
  // Looked up by key, not by the rowKey that tells the rows apart. It may be undefined, and
  // productMetrics is called either way, so the contribution is shown without waiting for the
  // insight.
  const insight = insights.get(product.key);
  return (
    <>
      <ProductContributionPanel metrics={productMetrics(product, metrics, insight)} />
      <Divider />
      {insight ? <FoodInsightPanel insight={insight} /> : <MissingInsight request={request} />}
    </>
  );
}

/**
 * The last notice covers what is left: no request is running or has failed, yet this product has
 * no insight.
 */
function MissingInsight({ request }: Pick<MealInsightsState, 'request'>) {
  if (request.kind === 'asking') return <Notice kind="busy" text="Загружаю подсказки…" />;
  if (request.kind === 'failed') return <Notice kind="warning" text={request.text} />;
  return <Notice text="По этому продукту пока мало данных." />;
}

/**
 * The title is always drawn. The response, tip and summary are checked here, while the lists and
 * notes below them rely on Note to vanish when empty.
 */
function FoodInsightPanel({ insight }: { insight: FoodInsight }) {
  return (
    <View style={styles.panel}>
      <View>
        <AppText variant="bodyStrong" role="heading" aria-level={3}>
          {insight.title}
        </AppText>
        {!!insight.summary && (
          <AppText variant="small" tone="muted">
            {insight.summary}
          </AppText>
        )}
      </View>
      {insight.response && <FoodResponsePanel response={insight.response} scope="product" />}
      {!!insight.tip && <Notice icon="lightbulb-on-outline" title="Подсказка" text={insight.tip} />}
      <InsightSection title="Сила продукта" items={insight.strengths} />
      <InsightSection title="На что смотреть" items={insight.risks} />
      <InsightSection title="Как готовить лучше" items={insight.cookingTips} />
      <Note title="Как взвешивать" text={insight.weighingNote} />
      <Note title="Усвоение и сытость" text={insight.digestionNote} />
      <InsightSection title="Лучше использовать в" items={insight.bestUses} />
      <Micronutrients entries={insight.micronutrients} />
    </View>
  );
}

function InsightSection({ title, items }: { title: string; items: string[] }) {
  // No items join into an empty string, which makes Note drop the heading as well.
  const bullets = items.slice(0, MAX_BULLETS).map((text) => `• ${text}`);
  return <Note title={title} text={bullets.join('\n')} />;
}

/**
 * Insight ids are plain strings, so one is matched against the known ids before it can index
 * NUTRIENTS. An unknown id takes the colour of kcal instead of failing.
 */
const colorOf = (id: string) => NUTRIENTS[NUTRIENT_IDS.find((known) => known === id) ?? 'kcal'].color;

function Micronutrients({ entries }: { entries: FoodInsight['micronutrients'] }) {
  // Unlike the other sections, an empty list is told in words here.
  if (entries.length === 0) {
    return (
      <AppText variant="small" tone="muted">
        По микронутриентам этого продукта пока нет данных.
      </AppText>
    );
  }
  // A null amount is unknown and shows a dash, while 0 is a real figure and is formatted. The
  // position serves as key, so repeated ids do no harm, and the pills hold no state that a
  // reordering could mix up.
  return (
    <>
      <AppText variant="smallStrong">Микронутриенты на 100 г</AppText>
      <View style={styles.pills}>
        {entries.slice(0, MAX_MICRONUTRIENTS).map(({ id, title, per100, unit }, position) => (
          <Pill key={position}>
            <Dotted color={colorOf(id)} variant="meta">
              {`${title}: ${per100 === null ? '—' : fmt(per100)} ${unit}`}
            </Dotted>
          </Pill>
        ))}
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  panel: { gap: space.md },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.xs },
});
