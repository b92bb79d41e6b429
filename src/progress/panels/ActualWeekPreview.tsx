/*
 * Draws a week's food and steps as tiles, with a details card beneath for the part that is
 * unfolded. A single state holds that part, so the four macro tiles open and close together, and
 * food and steps can't be open at once. Both cards share one frame and differ in their bars and in
 * the row component they pass for the days. Without a week there is just an explanatory text.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { FigureLine } from '@/ui/FigureLine';
import { Icon, type IconName } from '@/ui/Icon';
import { ProgressBar } from '@/ui/ProgressBar';
import { lines, space, tones } from '@/ui/theme';
import { TileButton, Tiles } from '@/ui/Tiles';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import { fmtNum } from '../figureTexts';
import type { HistoryDay, WeeklyHistoryWeek } from '../records/weeklyHistory';
import { Pill } from './Pill';
import { formatMacroValue, formatPercent, formatWhole, weekMetricStatus } from './weekFigures';

const { nutrient } = vmPremiumTheme;

/**
 * Sets the order of the tiles and of the bars alike. `key` picks the figure from the week's
 * actual, target and percent records, and `aim` is drawn under the bar in the unfolded card.
 */
const MACROS: { key: keyof Macros; title: string; icon: IconName; color: string; aim: string }[] = [
  { key: 'kcal', title: 'Калории', icon: 'fire', color: nutrient.calories, aim: 'недельная цель' },
  { key: 'protein', title: 'Белки', icon: 'arm-flex', color: nutrient.protein, aim: 'стабильность белка' },
  { key: 'fat', title: 'Жиры', icon: 'oil', color: nutrient.fat, aim: 'недельная цель' },
  { key: 'carbs', title: 'Углеводы', icon: 'molecule', color: nutrient.carbs, aim: 'недельная цель' },
];

/**
 * Null means that both parts are folded.
 */
type Unfolded = 'nutrition' | 'steps' | null;

/** What was really eaten and walked in a week, against its targets; day by day when unfolded. */
export function ActualWeekPreview({ week }: { week: WeeklyHistoryWeek | null }) {
  // Has to stay above the return for a missing week, because React needs the same hooks in the
  // same order at each render. While the component stays mounted, the open part also stays open
  // when another week is selected.
  const [unfolded, setUnfolded] = useState<Unfolded>(null);
  if (!week) {
    return (
      <AppText tone="muted">
        Пока нет недельной истории. Когда появятся подтверждённая еда, шаги и замеры, здесь будет компактный
        разбор.
      </AppText>
    );
  }

  const { macros, steps, days } = week;
  // Without a confirmed day the macro tiles format null in place of the amount and give the reason
  // as their hint, so missing records don't look like a week of eating nothing. The unfolded bars
  // don't depend on this flag.
  const hasFood = macros.confirmed_days > 0;
  const hasSteps = steps.days_with_steps > 0;
  // Shared by the tile and the bar; the tile replaces it with a dash until some day has steps.
  const stepsText = `${formatWhole(steps.actual)} / ${formatWhole(steps.target)}`;
  // With food open, `toggle('steps')` switches straight to the steps, and `toggle('nutrition')`
  // folds the card.
  const toggle = (part: Unfolded) => setUnfolded(unfolded === part ? null : part);
  return (
    <>
      <Tiles>
        {MACROS.map(({ key, ...look }) => (
          <FactTile
            key={key}
            {...look}
            value={formatMacroValue(key, hasFood ? macros.actual[key] : null)}
            hint={hasFood ? standing(macros.percent[key]) : 'нет подтверждённой еды'}
            unfolded={unfolded === 'nutrition'}
            onPress={() => toggle('nutrition')}
          />
        ))}
        <FactTile
          title="Шаги"
          icon="shoe-sneaker"
          color={nutrient.steps}
          value={hasSteps ? stepsText : '—'}
          hint={hasSteps ? standing(steps.percent) : 'шаги не отмечены'}
          unfolded={unfolded === 'steps'}
          onPress={() => toggle('steps')}
        />
      </Tiles>

      {unfolded === 'nutrition' && (
        <Details days={days} DayRow={FoodDay} onClose={() => setUnfolded(null)}>
          {MACROS.map(({ key, title, color, aim }) => (
            <WeeklyProgressBar
              key={key}
              label={title}
              valueText={`${formatMacroValue(key, macros.actual[key])} / ${formatMacroValue(key, macros.target[key])}`}
              percent={macros.percent[key]}
              color={color}
              subtitle={aim}
            />
          ))}
        </Details>
      )}
      {unfolded === 'steps' && (
        <Details days={days} DayRow={StepsDay} onClose={() => setUnfolded(null)}>
          <WeeklyProgressBar
            label="Шаги"
            valueText={stepsText}
            percent={steps.percent}
            color={nutrient.steps}
            subtitle="движение за неделю"
          />
        </Details>
      )}
    </>
  );
}

/**
 * Amount and verdict come from the same percentage, so the two halves of the hint can't disagree.
 */
const standing = (percent: number | null) => `${formatPercent(percent)} · ${weekMetricStatus(percent)}`;

interface FactTileProps {
  title: string;
  icon: IconName;
  color: string;
  value: string;
  hint: string;
  /**
   * True for the four macro tiles at once, as they share one card.
   */
  unfolded: boolean;
  onPress: () => void;
}

function FactTile({ title, icon, color, value, hint, unfolded, onPress }: FactTileProps) {
  // The chevron shows the state to the eye, and `aria-expanded` tells a screen reader the same.
  return (
    <TileButton aria-expanded={unfolded} onPress={onPress}>
      <View style={styles.line}>
        <Icon name={icon} size={16} color={color} />
        <AppText variant="small" tone="muted" style={styles.grow}>
          {title}
        </AppText>
        <Icon name={unfolded ? 'chevron-up' : 'chevron-down'} size={16} tone="muted" />
      </View>
      <AppText variant="figure" color={color}>
        {value}
      </AppText>
      <AppText variant="meta" tone="soft">
        {hint}
      </AppText>
    </TileButton>
  );
}

interface DetailsProps {
  days: HistoryDay[];
  /**
   * A component and not ready elements, so that `Details` can make the rows and key them by `ymd`,
   * which has to differ between the days. Pass one defined at module level: one created during a
   * render is a new type each time, and React would mount the rows afresh.
   */
  DayRow: (props: { day: HistoryDay }) => ReactNode;
  onClose: () => void;
  children: ReactNode;
}

/** Folds at a touch anywhere. To a screen reader it is plain text, and the tile folds it. */
function Details({ days, DayRow, onClose, children }: DetailsProps) {
  // A Pressable is by default one accessible element that swallows its children. Turning that off
  // lets the bars and days be read one by one, and the tab index keeps the card out of the
  // keyboard's order.
  return (
    <Pressable accessible={false} tabIndex={-1} onPress={onClose}>
      <Card contentStyle={styles.details}>
        {children}
        <View>
          {days.map((day) => (
            <DayRow key={day.ymd} day={day} />
          ))}
        </View>
      </Card>
    </Pressable>
  );
}

function FoodDay({ day }: { day: HistoryDay }) {
  const { macros, confirmed_items_count: items } = day.nutrition;
  // A day of 0 kcal is one of which nobody knows what was eaten.
  const known = (amount: number | null) => (macros.kcal ? amount : null);
  // The day's kcal decides for the three together: at 0 or null they become dashes, while on a day
  // of 1800 kcal a fat of 0 g is written as 0.
  const [protein, fat, carbs] = [macros.protein, macros.fat, macros.carbs].map((grams) =>
    fmtNum(known(grams), 0),
  );
  // Title and line go by the amounts, but status and colour by the count of confirmed items. A day
  // with 500 kcal and no confirmed item therefore shows its figures, muted and marked "нет еды".
  return (
    <DayFacts
      day={day}
      title={formatMacroValue('kcal', known(macros.kcal))}
      line={`Б ${protein} · Ж ${fat} · У ${carbs}`}
      status={items > 0 ? 'еда есть' : 'нет еды'}
      isFilled={items > 0}
    />
  );
}

function StepsDay({ day }: { day: HistoryDay }) {
  // The daily check-in decides, not the number: 0 steps with a check-in count as filled in, and
  // steps without one aren't shown. The day's target is shown either way.
  const isFilled = day.has_daily_checkin;
  return (
    <DayFacts
      day={day}
      title={isFilled ? `${formatWhole(day.steps)} шагов` : 'шаги не отмечены'}
      line={`цель дня: ${formatWhole(day.steps_target)} · ${formatPercent(day.steps_percent)}`}
      status={isFilled ? 'есть' : 'пусто'}
      isFilled={isFilled}
    />
  );
}

interface DayFactsProps {
  day: HistoryDay;
  title: string;
  line: string;
  status: string;
  /**
   * Affects just the colours of title and status; the caller has to choose texts that match.
   */
  isFilled: boolean;
}

function DayFacts({ day, title, line, status, isFilled }: DayFactsProps) {
  // `accessible` joins the day's pill, title, figures and status into one element, so a screen
  // reader gets the row in one go.
  return (
    <View accessible style={styles.day}>
      <Pill text={day.label || day.ymd} />
      <View style={styles.grow}>
        <AppText variant="smallStrong" tone={isFilled ? 'text' : 'muted'}>
          {title}
        </AppText>
        <FigureLine variant="meta">{line}</FigureLine>
      </View>
      <AppText variant="meta" tone={isFilled ? 'success' : 'muted'}>
        {status}
      </AppText>
    </View>
  );
}

interface WeeklyProgressBarProps {
  label: string;
  valueText: string;
  /**
   * On a scale where 100 is the target reached; null when it isn't known.
   */
  percent: number | null;
  color?: string;
  subtitle?: string;
}

export function WeeklyProgressBar({
  label,
  valueText,
  percent,
  color = tones.accent,
  subtitle = 'цель недели',
}: WeeklyProgressBarProps) {
  // An unknown percentage leaves the bar empty, but the text below is formatted from the null
  // itself, so that it needn't pass for a real 0.
  return (
    <View style={styles.bar}>
      <View style={styles.ends}>
        <AppText variant="smallStrong">{label}</AppText>
        <AppText variant="small" tone="soft">
          {valueText}
        </AppText>
      </View>
      <ProgressBar value={percent ?? 0} max={100} label={`${label}: ${valueText}`} color={color} />
      <View style={styles.ends}>
        <AppText variant="meta" tone="muted">
          {subtitle}
        </AppText>
        <AppText variant="meta" color={color}>
          {formatPercent(percent)}
        </AppText>
      </View>
    </View>
  );
}

/**
 * `ends` may wrap, so in large type a long value moves below its label and isn't squeezed beside
 * it.
 */
const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  grow: { flex: 1 },
  details: { gap: space.lg },
  day: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingVertical: space.sm,
    borderTopWidth: 1,
    borderTopColor: lines.soft,
  },
  bar: { gap: space.xs },
  ends: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', columnGap: space.sm },
});
