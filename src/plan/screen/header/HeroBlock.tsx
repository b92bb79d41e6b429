/*
 * Draws the day's targets as figures that fill up with what was eaten, next to pills for the meals
 * and their time window, and a line about the mode. The day's summary goes through `heroFigureOf`
 * for calories and each macro, and `FilledFigure` paints the results. The labels of the pills come
 * from the meal structure. Large text and short screens are handled separately: the first changes
 * the arrangement, the second the sizes and spacing.
 */
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';
import { MACRO_LETTERS } from '@/lib/nutrition/macros';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { useShortScreen } from '@/ui/useShortScreen';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DaySummary, MealStructure } from '../../state/planTabState';
import { FilledFigure } from './FilledFigure';
import { heroFigureOf, mealLabelsOf } from './heroFigures';

interface HeroBlockProps {
  summary: DaySummary;
  mealStructure: MealStructure;
  modeLine: string;
}

/**
 * With large text the pills move below the targets and flow in a wrapping line, since the two
 * columns would no longer fit side by side. A short screen keeps the arrangement and only tightens
 * it.
 */
export function HeroBlock({ summary, mealStructure, modeLine }: HeroBlockProps) {
  const largeText = useLargeText();
  const shortScreen = useShortScreen();
  const { mealsLabel, windowLabel } = mealLabelsOf(mealStructure);
  return (
    <VmPremiumPanel variant="hero" contentStyle={[styles.panel, shortScreen && styles.lowPanel]}>
      <View style={largeText ? styles.stack : styles.row}>
        <Targets summary={summary} />
        <View style={[styles.pills, largeText && styles.pillsInLine]}>
          <Pill icon="silverware-fork-knife" text={mealsLabel} />
          <Pill icon="clock-outline" text={windowLabel} />
        </View>
      </View>
      <AppText
        variant={shortScreen ? 'meta' : 'small'}
        tone="muted"
        numberOfLines={2}
        style={[styles.mode, shortScreen && styles.lowMode]}
      >
        {modeLine}
      </AppText>
    </VmPremiumPanel>
  );
}

function Targets({ summary: { target, actual } }: { summary: DaySummary }) {
  const shortScreen = useShortScreen();
  const largeText = useLargeText();
  // A missing target counts as 0, but a missing `actual` is passed on as it is. `heroFigureOf` can
  // thus tell a day with no food data from one where 0 was eaten.
  const figureOf = (name: keyof NonNullable<typeof actual>) =>
    heroFigureOf(name, target?.[name] ?? 0, actual && actual[name]);
  // The unit and the dots are hidden from screen readers, because each figure carries its own
  // spoken label. Dots stand only between macros, from the second one on; large text drops them,
  // as they could end up alone at a line's edge, and uses a wider gap instead.
  return (
    <View style={styles.targets}>
      <AppText variant="eyebrow" tone="accentSoft">
        Цель на день
      </AppText>
      <View style={styles.kcal}>
        <FilledFigure
          figure={figureOf('kcal')}
          variant={shortScreen ? 'title' : 'display'}
          color={vmPremiumTheme.colors.gold}
        />
        <AppText aria-hidden variant="small" tone="muted" style={styles.unit}>
          ккал
        </AppText>
      </View>
      <View style={[styles.macros, largeText && styles.spaced]}>
        {MACRO_LETTERS.map(([letter, name], position) => (
          <Fragment key={name}>
            {position > 0 && !largeText && (
              <AppText aria-hidden tone="muted">
                ·
              </AppText>
            )}
            <FilledFigure
              figure={figureOf(name)}
              letter={letter}
              variant={shortScreen ? 'bodyStrong' : 'subheading'}
              color={vmPremiumTheme.nutrient[name]}
            />
          </Fragment>
        ))}
      </View>
    </View>
  );
}

/**
 * The text may shrink and the pill is never wider than its parent, so a long label wraps beside
 * the icon instead of running off the panel.
 */
function Pill({ icon, text }: { icon: IconName; text: string }) {
  return (
    <View style={styles.pill}>
      <Icon name={icon} size={16} tone="accent" />
      <AppText variant="meta" tone="soft" style={styles.pillText}>
        {text}
      </AppText>
    </View>
  );
}

/**
 * `lowPanel` and `lowMode` hold only what differs on a short screen and rely on coming later in
 * the style array: the panel's top padding becomes 10 while its side padding stays. The order of
 * entries in this object has no effect.
 */
const styles = StyleSheet.create({
  panel: { gap: space.sm, paddingHorizontal: space.lg, paddingTop: space.lg, paddingBottom: space.md },
  lowPanel: { gap: space.xs, paddingTop: 10, paddingBottom: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  stack: { gap: space.sm },
  targets: { flexGrow: 1, flexShrink: 1 },
  kcal: { flexDirection: 'row', alignItems: 'flex-end', gap: space.sm },
  unit: { paddingBottom: space.xs },
  macros: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 6 },
  spaced: { columnGap: space.xl },
  pills: { gap: 6 },
  pillsInLine: { flexDirection: 'row', flexWrap: 'wrap' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 6,
    borderRadius: radius.pill,
    backgroundColor: surfaces.control,
  },
  pillText: { flexShrink: 1 },
  lowMode: { paddingTop: space.xs },
  mode: { paddingTop: space.sm, borderTopWidth: 1, borderTopColor: lines.soft },
});
