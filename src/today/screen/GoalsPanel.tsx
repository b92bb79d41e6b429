/*
 * Shows the day's goals in one panel: food against its targets, water, steps, and the route as a
 * dial. `GoalsPanel` builds the cards and hands them as finished nodes to one of two layouts,
 * which decide only where things stand. It keeps no state and reckons no targets; the figures come
 * through props. An unknown intake or step count is drawn as a dash, so that it can't be taken for
 * zero. The header and the nutrient cards share one `onOpen`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { isOverGoal } from '@/ui/isOverGoal';
import { Onward } from '@/ui/Onward';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { space, tones } from '@/ui/theme';
import { VmGoalMetricCard } from '@/ui/VmGoalMetricCard';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { VmRhythmDial } from '@/ui/VmRhythmDial';
import type { StepsGoal } from './steps';
import { useIsCramped } from './useIsCramped';

const { nutrient } = vmPremiumTheme;

/**
 * The same four things that `roadmapCompletionPercent` counts, so a part added there needs a word
 * here.
 */
const ROUTE_PARTS = 'приёмы · вода · вечерняя карта · тренировка';
const GAP = 6;
/**
 * Also sets the basis of `twoColumns`, which keeps the lower row in line with the upper one.
 */
const MIDDLE_WIDTH = 108;
/** The least in which "Углеводы" and four-digit calories stay on one line each. */
const CARD_WIDTH = 86;

const NUTRIENTS = {
  kcal: { label: 'Калории', icon: 'fire', unit: 'ккал', color: nutrient.calories },
  protein: { label: 'Белки', icon: 'arm-flex-outline', unit: 'г', color: nutrient.protein },
  fat: { label: 'Жиры', icon: 'oil', unit: 'г', color: nutrient.fat },
  carbs: { label: 'Углеводы', icon: 'molecule', unit: 'г', color: nutrient.carbs },
} as const;

type Nutrient = keyof typeof NUTRIENTS;

interface GoalsPanelProps {
  /** Null, like `eaten`, while the day's log is unknown. */
  eatenSlotCount: number | null;
  mealCount: number;
  eaten: Record<Nutrient, number> | null;
  targets: Record<Nutrient, number>;
  /** Without a plan the targets are reckoned from the profile, or are only usual ones. */
  areTargetsEstimated: boolean;
  /**
   * Null goes to the dial as it is, and is not turned into 0 on the way.
   */
  routePercent: number | null;
  steps: StepsGoal;
  waterCard: ReactNode;
  onOpen: () => void;
}

export function GoalsPanel({
  eatenSlotCount,
  mealCount,
  eaten,
  targets,
  areTargetsEstimated,
  routePercent,
  steps,
  waterCard,
  onOpen,
}: GoalsPanelProps) {
  // Both layouts take the same props, so either can stand here. They are different components to
  // React: when the answer changes, the cards are mounted afresh and lose whatever state they
  // held.
  const Layout = useIsCramped() ? DialAboveCards : DialAmongCards;
  // With neither a log nor meals the header reads —/—. Once one of them is known the total is at
  // least 1: an empty log without meals reads 0/1, and four meals without a log read —/4.
  const isUnknown = eatenSlotCount === null && mealCount === 0;
  // While the log is unknown this passes null on, and a real 0 stays 0; `NutrientCard` draws the
  // two differently.
  const card = (name: Nutrient) => (
    <NutrientCard
      name={name}
      current={eaten && eaten[name]}
      target={targets[name]}
      isEstimate={areTargetsEstimated}
      onPress={onOpen}
    />
  );

  return (
    <VmPremiumPanel variant="instrument" contentStyle={styles.panel}>
      <Tappable onPress={onOpen} style={styles.header}>
        <AppText variant="subheading">Цели дня</AppText>
        <Onward word={`съедено ${eatenSlotCount ?? '—'}/${isUnknown ? '—' : Math.max(1, mealCount)}`} />
      </Tappable>
      <Layout
        dial={<VmRhythmDial percent={routePercent} label="маршрут" />}
        nutrients={{ kcal: card('kcal'), protein: card('protein'), fat: card('fat'), carbs: card('carbs') }}
        water={waterCard}
        steps={<StepsCard {...steps} isEstimate={areTargetsEstimated} />}
      />
    </VmPremiumPanel>
  );
}

interface LayoutProps {
  dial: ReactNode;
  /**
   * One layout places the cards by name, the other walks the record in the order its keys were
   * written: calories, protein, fat, carbs.
   */
  nutrients: Record<Nutrient, ReactNode>;
  water: ReactNode;
  steps: ReactNode;
}

/** Water takes two columns: three buttons of a finger's width don't fit into one. */
function DialAmongCards({ dial, nutrients, water, steps }: LayoutProps) {
  return (
    <View style={styles.stack}>
      <View style={styles.row}>
        <View style={styles.column}>
          {nutrients.kcal}
          {nutrients.protein}
        </View>
        <View style={styles.middle}>
          {dial}
          <AppText tone="muted" centered style={styles.routeParts}>
            {ROUTE_PARTS}
          </AppText>
        </View>
        <View style={styles.column}>
          {nutrients.fat}
          {nutrients.carbs}
        </View>
      </View>
      <View style={styles.row}>
        <View style={styles.twoColumns}>{water}</View>
        <View style={styles.column}>{steps}</View>
      </View>
    </View>
  );
}

function DialAboveCards({ dial, nutrients, water, steps }: LayoutProps) {
  // A basis of 40% lets two cards share a row, as three would need 120%, and growing fills what is
  // left. The least width follows the type: at a scale of 1.5 it is 86 × 1.5 = 129, and where two
  // such cards and the gap don't fit, each takes a row to itself.
  const cell = { flexGrow: 1, flexBasis: '40%', minWidth: CARD_WIDTH * useTextScale() } as const;
  return (
    <View style={styles.stack}>
      <View style={styles.route}>
        {dial}
        <AppText variant="meta" tone="muted" centered>
          {ROUTE_PARTS}
        </AppText>
      </View>
      <View style={styles.grid}>
        {Object.entries(nutrients).map(([name, card]) => (
          <View key={name} style={cell}>
            {card}
          </View>
        ))}
      </View>
      <View>{water}</View>
      <View>{steps}</View>
    </View>
  );
}

function NutrientCard({
  name,
  current,
  ...goal
}: {
  name: Nutrient;
  current: number | null;
  target: number;
  isEstimate: boolean;
  onPress: () => void;
}) {
  // Calories alone turn to the danger colour; going over on protein, fat or carbs leaves the
  // colour unset.
  const tooMuchEnergy = name === 'kcal' && isOverGoal(current ?? 0, goal.target);
  return (
    <VmGoalMetricCard
      {...NUTRIENTS[name]}
      {...goal}
      current={current ?? 0}
      valueLabel={current === null ? '—' : undefined}
      valueColor={tooMuchEnergy ? tones.danger : undefined}
      overflowRisk
      style={styles.card}
    />
  );
}

/**
 * The count can be unknown apart from the food log. The card then gets 0 as its number, with the
 * dash as the label over it. There is no `onPress` here, unlike on the nutrient cards.
 */
function StepsCard({ count, target, targetLabel, isEstimate }: StepsGoal & { isEstimate: boolean }) {
  return (
    <VmGoalMetricCard
      icon="shoe-sneaker"
      label="Шаги"
      unit="шагов"
      color={nutrient.steps}
      current={count ?? 0}
      valueLabel={count === null ? '—' : undefined}
      target={target}
      targetLabel={targetLabel}
      isEstimate={isEstimate}
      style={styles.card}
    />
  );
}

/**
 * `twoColumns` starts from 6 + 108 = 114 and shares the free width equally with `column`, which
 * starts from 0. In a row of 360 the upper side columns get (360 - 12 - 108) / 2 = 120 each;
 * below, the steps get (360 - 6 - 114) / 2 = 120 and the water 234, so the edges meet. With
 * another basis they would drift apart.
 */
const styles = StyleSheet.create({
  panel: { paddingHorizontal: space.sm, paddingBottom: space.sm },
  header: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    alignContent: 'center',
    justifyContent: 'space-between',
    padding: space.sm,
  },
  row: { flexDirection: 'row', gap: GAP },
  stack: { gap: GAP },
  column: { flex: 1, gap: GAP },
  middle: { width: MIDDLE_WIDTH, alignItems: 'center', justifyContent: 'center' },
  twoColumns: { flexGrow: 1, flexBasis: GAP + MIDDLE_WIDTH },
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: GAP },
  card: { flexGrow: 1, justifyContent: 'center' },
  route: { alignItems: 'center', paddingHorizontal: space.sm, paddingBottom: space.sm },
  routeParts: { fontSize: 11, lineHeight: 14 },
});
