import { StyleSheet, View } from 'react-native';
import { clamp } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { PartHeading, ReadingSection } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { ANSWER_SCALES } from './answerScales';

const { colors } = vmPremiumTheme;

const MACROS = [
  { key: 'kcal', label: 'Ккал', color: colors.ink },
  { key: 'protein', label: 'Б', color: colors.champagne },
  { key: 'fat', label: 'Ж', color: colors.amber },
  { key: 'carbs', label: 'У', color: colors.violet },
] as const;

const TRACK_HEIGHT = 34;
const FULL_BAR = 38;
const LOWEST_BAR = 4;

interface ArchiveComparisonBoardProps {
  /** The newest day first. */
  items: DayReviewArchiveItem[];
  activeYmd: string | null;
  onPick: (id: string) => void;
}

/** The archive's days side by side: a column for each, the oldest at the left. */
export function ArchiveComparisonBoard({ items, activeYmd, onPick }: ArchiveComparisonBoardProps) {
  const fortnight = oldestFirst(items, 14);
  const week = oldestFirst(items, 7);
  const cellProps = ({ id }: BoardDay) => ({ isActive: id === activeYmd, onPress: () => onPick(id) });
  return (
    <ReadingSection kicker="дни архива" title="неделя помещается в один ряд" icon="chart-box-outline">
      <View>
        <View style={styles.row}>
          {fortnight.map((day) => (
            <DateCell key={day.id} day={day} {...cellProps(day)} />
          ))}
        </View>
        <View style={styles.legend}>
          <LegendEntry color={colors.red} text="было сладкое" />
          <LegendEntry color={colors.green} text="была тренировка" />
        </View>
      </View>

      <View style={styles.chart}>
        <PartHeading>КБЖУ · последние 7</PartHeading>
        {MACROS.map(({ key, label, color }) => {
          const highest = Math.max(1, ...week.map(({ item }) => item.macros[key] ?? 0));
          return (
            <View key={key}>
              <RowLabel text={label} color={color} />
              <View style={styles.row}>
                {week.map((day) => {
                  const value = day.item.macros[key];
                  return (
                    <BarCell
                      key={day.id}
                      label={`${day.date}, ${label}: ${value === null ? 'нет данных' : Math.round(value)}`}
                      share={(value ?? 0) / highest}
                      color={color}
                      {...cellProps(day)}
                    />
                  );
                })}
              </View>
            </View>
          );
        })}
      </View>

      <View style={styles.chart}>
        <PartHeading>вечерние метрики · последние 7</PartHeading>
        {ANSWER_SCALES.map(({ key, label, spoken, color }) => (
          <View key={key}>
            <RowLabel text={label} color={color} />
            <View style={styles.row}>
              {week.map((day) => {
                const value = day.item.answer_metrics[key] ?? 0;
                return (
                  <BarCell
                    key={day.id}
                    label={`${day.date}, ${spoken}: ${value > 0 ? `${value} из 5` : 'нет ответа'}`}
                    share={value > 0 ? value / 5 : null}
                    figure={value > 0 ? String(value) : ''}
                    color={color}
                    {...cellProps(day)}
                  />
                );
              })}
            </View>
          </View>
        ))}
      </View>
    </ReadingSection>
  );
}

interface BoardDay {
  /** Its date, else its place on the board, which no day answers to. */
  id: string;
  date: string;
  item: DayReviewArchiveItem;
}

const oldestFirst = (items: DayReviewArchiveItem[], count: number): BoardDay[] =>
  items
    .slice(0, count)
    .reverse()
    .map((item, index) => ({ id: item.ymd || String(index), date: shortDate(item.ymd) || '-', item }));

interface CellProps {
  isActive: boolean;
  onPress: () => void;
}

function DateCell({ day: { date, item }, isActive, onPress }: CellProps & { day: BoardDay }) {
  const largeText = useLargeText();
  const hadSweets = item.fast_carb_examples.length > 0;
  const { completed } = item.training;
  const spoken = [date, hadSweets && 'было сладкое', completed && 'была тренировка', isActive && 'выбран'];
  return (
    <Tappable
      aria-label={spoken.filter(Boolean).join(', ')}
      onPress={onPress}
      style={[styles.cell, styles.dateCell, isActive && selectedLook]}
    >
      <AppText variant="meta" tone={isActive ? 'accent' : 'muted'} centered style={styles.figures}>
        {/* Twice as wide, a date takes two lines. */}
        {largeText ? date.replace('.', '.\n') : date}
      </AppText>
      <View style={styles.marks}>
        {hadSweets && <Dot color={colors.red} />}
        {completed && <Dot color={colors.green} />}
        {!hadSweets && !completed && <Dot color={colors.dim} />}
      </View>
    </Tappable>
  );
}

interface BarCellProps extends CellProps {
  label: string;
  /** Of the whole height; null for no bar at all. */
  share: number | null;
  /** Under the bar. */
  figure?: string;
  color: string;
}

function BarCell({ label, share, figure, color, isActive, onPress }: BarCellProps) {
  const height = share === null ? 0 : clamp(share * FULL_BAR, LOWEST_BAR, FULL_BAR);
  return (
    <Tappable aria-label={label} onPress={onPress} style={[styles.cell, isActive && selectedLook]}>
      <View style={styles.track}>
        {height > 0 && <View testID="bar" style={[styles.bar, { height, backgroundColor: color }]} />}
      </View>
      {figure !== undefined && (
        <AppText variant="meta" tone="muted" centered style={styles.figures}>
          {figure}
        </AppText>
      )}
    </Tappable>
  );
}

function RowLabel({ text, color }: { text: string; color: string }) {
  return (
    <AppText variant="meta" color={color}>
      {text}
    </AppText>
  );
}

function LegendEntry({ color, text }: { color: string; text: string }) {
  return (
    <View style={styles.legendEntry}>
      <Dot color={color} />
      <AppText variant="meta" tone="muted">
        {text}
      </AppText>
    </View>
  );
}

function Dot({ color }: { color: string }) {
  return <View style={[styles.dot, { backgroundColor: color }]} />;
}

const styles = StyleSheet.create({
  // Reaches into the panel's margins, so that a small phone's seven columns are wide enough for a thumb.
  row: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space.sm },
  cell: {
    flexBasis: `${100 / 7}%`,
    maxWidth: `${100 / 7}%`,
    // A phone still narrower keeps seven to a row.
    minWidth: 0,
    alignItems: 'center',
    paddingVertical: 6,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: 'transparent',
  },
  dateCell: { minHeight: 56, gap: 6 },
  figures: { fontVariant: ['tabular-nums'] },
  marks: { flexDirection: 'row', gap: space.xs },
  dot: { width: 7, height: 7, borderRadius: radius.pill },
  legend: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    columnGap: space.lg,
    rowGap: space.xs,
    marginTop: space.md,
  },
  legendEntry: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  chart: { gap: space.sm, marginTop: space.sm },
  track: {
    justifyContent: 'flex-end',
    width: 10,
    height: TRACK_HEIGHT,
    overflow: 'hidden',
    borderRadius: 5,
    backgroundColor: lines.track,
  },
  bar: { borderRadius: 5 },
});
