/*
 * Compares the archive's recent days: a grid of up to fourteen dates, then two charts of the last
 * seven, one for calories and macros and one for the evening's answers. The board turns the days
 * into rows of bars, each bar with its height share and spoken text, and the charts only draw
 * them. Rows and days are matched by index, so both must come from the same week list. The picked
 * day is held by the caller: a tap sends up an id, and the active date comes back to light its
 * cell in the grid and in both charts. Bars are left out of the first draw and added by a deferred
 * one.
 */
import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { clamp } from '@/lib/numbers';
import { AppText } from '@/ui/AppText';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { DayReviewArchiveItem } from '../records/dayReviewArchive';
import { PartHeading, ReadingSection } from '../reading/ReadingSection';
import { shortDate } from '../reading/shortDate';
import { ANSWER_SCALES } from './answerScales';

const { colors } = vmPremiumTheme;

const MACROS = [
  { key: 'kcal', label: 'Ккал', spoken: 'калории', color: colors.ink },
  { key: 'protein', label: 'Б', spoken: 'белки', color: colors.champagne },
  { key: 'fat', label: 'Ж', spoken: 'жиры', color: colors.amber },
  { key: 'carbs', label: 'У', spoken: 'углеводы', color: colors.violet },
] as const;

const TRACK_HEIGHT = 34;
const FULL_BAR = 38;
/**
 * Keeps a very small share visible as a stub.
 */
const LOWEST_BAR = 4;

interface ArchiveComparisonBoardProps {
  /** The newest day first. */
  items: DayReviewArchiveItem[];
  activeYmd: string | null;
  /**
   * Gets the day's id, which is its date, or a place number such as '4' for a day without one.
   */
  onPick: (id: string) => void;
}

/** The archive's days side by side: a column for each, the oldest at the left. */
export function ArchiveComparisonBoard({ items, activeYmd, onPick }: ArchiveComparisonBoardProps) {
  // Fewer than seven days fill the columns from the left, and the rest stay empty.
  const week = oldestFirst(items, 7);
  const macroRows = MACROS.map(({ key, spoken, ...look }) => {
    const values = week.map(({ item }) => item.macros[key]);
    // Each macro is measured against its own highest day, so bars compare within a row and not
    // between rows. The floor of 1 prevents a division by zero when the whole week is null or 0.
    const highest = Math.max(1, ...values.map((value) => value ?? 0));
    // For 2000, null and 1000 kcal the shares are 1, 0 and 0.5. The day without data gets the
    // lowest bar, and its spoken text tells it apart from a real 0.
    const bars = values.map((value) => ({
      share: (value ?? 0) / highest,
      spoken: `${spoken}: ${value === null ? 'нет данных' : Math.round(value)}`,
    }));
    return { ...look, bars };
  });
  const answerRows = ANSWER_SCALES.map(({ key, spoken, ...look }) => {
    // Measured against the fixed top of 5, not the week's highest: a 4 gives a share of 0.8 and
    // the figure '4'. Null and 0 both count as unanswered, and their null share draws no bar.
    const bars = week.map(({ item }) => {
      const value = item.answer_metrics[key] ?? 0;
      return value > 0
        ? { share: value / 5, figure: String(value), spoken: `${spoken}: ${value} из 5` }
        : { share: null, figure: '', spoken: `${spoken}: нет ответа` };
    });
    return { ...look, bars };
  });
  const picking = { activeYmd, onPick };
  return (
    <ReadingSection kicker="дни архива" title="неделя помещается в один ряд" icon="chart-box-outline">
      <View>
        <View style={styles.row}>
          {oldestFirst(items, 14).map((day, index) => (
            <DateCell key={index} day={day} isActive={day.id === activeYmd} onPress={() => onPick(day.id)} />
          ))}
        </View>
        <View style={styles.legend}>
          <LegendEntry color={colors.red} text="было сладкое" />
          <LegendEntry color={colors.green} text="была тренировка" />
        </View>
      </View>
      <WeekChart title="КБЖУ · последние 7" week={week} rows={macroRows} {...picking} />
      <WeekChart title="вечерние метрики · последние 7" week={week} rows={answerRows} {...picking} />
    </ReadingSection>
  );
}

/**
 * A day with what the board needs worked out once, so that the grid and the charts name and pick
 * it alike.
 */
interface BoardDay {
  /** Its date, else its place on the board, which no day answers to. */
  id: string;
  date: string;
  item: DayReviewArchiveItem;
}

/**
 * Cuts first, then turns round: from days 3, 2, 1 a count of 2 gives 2, 3. Reversing is done in
 * place, but on the copy that slice makes, so the caller's list keeps its order.
 */
const oldestFirst = (items: DayReviewArchiveItem[], count: number): BoardDay[] =>
  items
    .slice(0, count)
    .reverse()
    .map((item, index) => ({ id: item.ymd || String(index), date: shortDate(item.ymd) || '-', item }));

interface DateCellProps {
  day: BoardDay;
  isActive: boolean;
  onPress: () => void;
}

function DateCell({ day: { date, item }, isActive, onPress }: DateCellProps) {
  const largeText = useLargeText();
  // One example of sweets is enough for the red dot; how many there were is not shown.
  const hadSweets = item.fast_carb_examples.length > 0;
  const { completed } = item.training;
  // The dots and the highlight are seen but not heard, so the label puts them into words; parts
  // that don't apply are false and get filtered out.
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

interface WeekBar {
  /** Of the whole height; null for no bar at all. */
  share: number | null;
  /** Under the bar. */
  figure?: string;
  /**
   * Read out as part of its column's label, as the drawn bar is hidden from screen readers.
   */
  spoken: string;
}

interface WeekChartProps extends Pick<ArchiveComparisonBoardProps, 'activeYmd' | 'onPick'> {
  title: string;
  /**
   * In the order of the columns: bar 2 of each row belongs to day 2 here.
   */
  week: BoardDay[];
  /** Each with a bar for every day. */
  rows: { label: string; color: string; bars: WeekBar[] }[];
}

/** One button for a day's whole column: seventy would be slow to draw and tiresome to hear. */
function WeekChart({ title, week, rows, activeYmd, onPick }: WeekChartProps) {
  // The bars are much to draw, and most of them lie below the edge. Their room is kept.
  const isBarred = useDeferredValue(true, false);
  // The drawing is hidden from screen readers, and a clear layer of buttons lies over it, one to a
  // day and as high as all the rows. Its label joins the date with the spoken text of that day's
  // bar in each row. The line of figures appears only if some bar has one, so the macro chart goes
  // without.
  return (
    <View style={styles.chart}>
      <PartHeading>{title}</PartHeading>
      <View>
        <View aria-hidden>
          {rows.map(({ label, color, bars }) => (
            <View key={label} style={styles.chartRow}>
              <AppText variant="meta" color={color}>
                {label}
              </AppText>
              <View style={[styles.row, styles.bars]}>
                {isBarred &&
                  bars.map(({ share }, index) => (
                    <Bar key={index} column={index} color={color} share={share} />
                  ))}
              </View>
              {bars.some(({ figure }) => figure) && (
                <View style={styles.row}>
                  {bars.map(({ figure }, index) => (
                    <AppText key={index} variant="meta" tone="muted" centered style={styles.figure}>
                      {figure}
                    </AppText>
                  ))}
                </View>
              )}
            </View>
          ))}
        </View>
        <View style={[styles.row, styles.columns]}>
          {week.map(({ id, date }, index) => (
            <Tappable
              key={index}
              aria-label={[date, ...rows.map(({ bars }) => bars[index]?.spoken)].join(', ')}
              onPress={() => onPick(id)}
              style={[styles.cell, id === activeYmd && selectedLook]}
              pressedStyle={styles.pressed}
            />
          ))}
        </View>
      </View>
    </View>
  );
}

/**
 * The track is drawn even without a bar, so an unanswered day still shows its column.
 */
function Bar({ column, share, color }: { column: number; share: number | null; color: string }) {
  // A share of 0.5 gives 19, and 0.02 would give 0.76 and is raised to 4. Null has to be caught
  // first, or it would get the lowest bar too.
  const height = share === null ? 0 : clamp(share * FULL_BAR, LOWEST_BAR, FULL_BAR);
  // Places the track at the middle of its seventh: column 0 at about 7.1%, column 3 at 50%. The
  // style's negative left margin, half the track's width, then centres it there. The 7 must match
  // the cells' width, or bars and buttons would part.
  return (
    <View style={[styles.track, { left: `${(100 * (column + 0.5)) / 7}%` }]}>
      {height > 0 && <View testID="bar" style={[styles.bar, { height, backgroundColor: color }]} />}
    </View>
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

/**
 * Each cell is a seventh wide, so fourteen dates wrap into two rows of seven and line up with the
 * charts below. The transparent border takes up its room beforehand, so that giving it a colour
 * doesn't shift the contents.
 */
const styles = StyleSheet.create({
  // Reaches into the panel's margins, so that a small phone's seven columns are wide enough for a thumb.
  row: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -space.sm },
  cell: {
    flexBasis: `${100 / 7}%`,
    maxWidth: `${100 / 7}%`,
    // A phone still narrower keeps seven to a row.
    minWidth: 0,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: 'transparent',
  },
  dateCell: { alignItems: 'center', gap: 6, minHeight: 56, paddingVertical: 6 },
  // Over all the rows of a chart.
  columns: { ...StyleSheet.absoluteFill, flexWrap: 'nowrap' },
  pressed: { backgroundColor: surfaces.selected },
  figures: { fontVariant: ['tabular-nums'] },
  figure: { flexBasis: `${100 / 7}%`, maxWidth: `${100 / 7}%`, fontVariant: ['tabular-nums'] },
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
  chartRow: { gap: space.xs, paddingVertical: 6 },
  bars: { height: TRACK_HEIGHT },
  track: {
    position: 'absolute',
    justifyContent: 'flex-end',
    width: 10,
    height: TRACK_HEIGHT,
    marginLeft: -5,
    overflow: 'hidden',
    borderRadius: 5,
    backgroundColor: lines.track,
  },
  bar: { borderRadius: 5 },
});
