/*
 * Shows one week as a row of selectable days, with arrows to change the week and, if asked for, a
 * chart of repetitions. The days, the selected key and the chart switch come from the parent;
 * choices go back through onSelect and onWeek. Each day's mark and colour come from journalStatus
 * through STATUS_LOOKS, while the chart adds up the repetitions of the same days' check-ins. With
 * large text the same cells move into a horizontal strip that scrolls to the selected day.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Svg, { Polygon, Rect } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { IconButton } from '@/ui/IconButton';
import { Tappable } from '@/ui/Tappable';
import { radius, selectedLook, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { StrengthCalendarDay } from '../calendar/strengthCalendar';
import { looks } from '../looks';
import { actualTotal, dateLabel, journalStatus } from './journalFormats';
import { STATUS_LOOKS } from './statusLooks';

/**
 * Three shades, for the face, the top and the side, give the flat shapes of Bar their look of
 * depth.
 */
const BAR = { front: '#4fb88e', top: '#93e6c4', side: '#2f7f60' };

interface WeekCalendarProps {
  days: StrengthCalendarDay[];
  /**
   * Undefined, or a key from another week, leaves every day unselected.
   */
  selectedKey: string | undefined;
  hasNextWeek: boolean;
  hasChart: boolean;
  /**
   * Names the week to show and not a step: false is the current week and true the next, so
   * pressing the same arrow twice goes no further.
   */
  onWeek: (isNextWeek: boolean) => void;
  onSelect: (key: string) => void;
}

export function WeekCalendar(props: WeekCalendarProps) {
  const { days, selectedKey, hasNextWeek, hasChart, onWeek, onSelect } = props;
  const largeText = useLargeText();
  // Attached only when large text brings in the ScrollView; otherwise it stays null and the scroll
  // call below does nothing.
  const strip = useRef<ScrollView>(null);
  // Built once and placed either in the strip or straight into the radiogroup, so both layouts
  // share the same days and handlers.
  const cells = (
    <View style={[styles.week, largeText && styles.spread]}>
      {days.map((day) => {
        // The word goes into the accessibility label, because the mark on screen is only a sign
        // whose meaning the legend explains.
        const { mark, color, word } = STATUS_LOOKS[journalStatus(day, day.checkin)];
        const isSelected = day.key === selectedKey;
        return (
          <Tappable
            key={day.key}
            role="radio"
            aria-checked={isSelected}
            aria-label={`${dateLabel(day.ymd)}, ${word}`}
            onPress={() => onSelect(day.key)}
            onLayout={({ nativeEvent: { layout } }) => {
              // Stopping one cell's width short keeps the day before in view: a day at x 180 and
              // 60 wide scrolls the strip to 120. Layout is reported on mount and when it changes,
              // so this sets the starting position and does not follow each press.
              if (isSelected) strip.current?.scrollTo({ x: layout.x - layout.width, animated: false });
            }}
            style={[styles.day, largeText ? styles.roomy : looks.grow, isSelected && selectedLook]}
          >
            <AppText variant="meta" tone={isSelected ? 'accent' : 'muted'}>
              {day.weekday}
            </AppText>
            <AppText variant="subheading" tone={isSelected ? 'accent' : 'text'}>
              {day.ymd.slice(-2)}
            </AppText>
            <AppText variant="smallStrong" color={color}>
              {mark}
            </AppText>
          </Tappable>
        );
      })}
    </View>
  );

  // An empty week keeps the arrows usable and puts a message in place of the dates. The arrow
  // forward is disabled until there is a next week, while the one back stays active.
  return (
    <Card contentStyle={styles.card}>
      <View style={looks.line}>
        <IconButton icon="chevron-left" label="Текущая неделя" onPress={() => onWeek(false)} />
        <AppText variant="bodyStrong" centered style={looks.grow}>
          {days.length > 0 ? `${days[0]?.shortDate} — ${days.at(-1)?.shortDate}` : 'Неделя пока не готова'}
        </AppText>
        <IconButton
          icon="chevron-right"
          label="Следующая неделя"
          disabled={!hasNextWeek}
          onPress={() => onWeek(true)}
        />
      </View>
      <View role="radiogroup" aria-label="Дни недели">
        {largeText ? (
          <ScrollView ref={strip} horizontal showsHorizontalScrollIndicator={false}>
            {cells}
          </ScrollView>
        ) : (
          cells
        )}
      </View>
      <AppText variant="meta" tone="muted" centered style={styles.legend}>
        <AppText color={STATUS_LOOKS.done.color}>{'✓\u00a0выполнено\u3000'}</AppText>
        <AppText color={STATUS_LOOKS.planned.color}>{'•\u00a0назначено\u3000'}</AppText>
        {'—\u00a0отдых\u3000×\u00a0пропуск'}
      </AppText>
      {hasChart && <RepetitionsChart days={days} />}
    </Card>
  );
}

function RepetitionsChart({ days }: { days: StrengthCalendarDay[] }) {
  // Kept in the order of days, because the columns below look up their totals by position. Null
  // marks a day without a total and is kept apart from 0.
  const totals = days.map((day) => actualTotal(day.checkin));
  // No day with a total means no chart. An empty week ends here as well, since every() is true for
  // an empty array.
  if (totals.every((total) => total === null)) return null;
  // The floor of 1 prevents a division by zero when all recorded totals are 0. With totals of 30,
  // null and 15 the most is 30, so the bars are 54 and 27 high and the middle day has none.
  const most = Math.max(1, ...totals.map((total) => total ?? 0));
  return (
    <View style={styles.chart}>
      <AppText variant="smallStrong" role="heading" aria-level={2} style={styles.inset}>
        Повторения по дням
      </AppText>
      <View style={styles.week}>
        {days.map((day, at) => {
          // A total of 0 still gets a bar 2 high, which tells it from a day without a result,
          // shown by a dash and no bar.
          const total = totals[at] ?? null;
          return (
            <View
              key={day.key}
              accessible
              role="img"
              aria-label={`${day.shortDate}: ${total ?? 'нет результата'}`}
              style={styles.column}
            >
              <AppText variant="smallStrong" tone={total === null ? 'muted' : 'text'}>
                {total ?? '—'}
              </AppText>
              <Svg width={32} height={66}>
                {total !== null && <Bar height={Math.max(2, (total / most) * 54)} />}
              </Svg>
              <AppText variant="meta" tone="muted">
                {day.ymd.slice(-2)}
              </AppText>
            </View>
          );
        })}
      </View>
      <AppText variant="meta" tone="muted" style={styles.inset}>
        Сумма записанных повторений, не оценка силы.
      </AppText>
    </View>
  );
}

function Bar({ height }: { height: number }) {
  // The front face stands on y 62 and the back edge on 57, so the top is slanted by 5 up and 7 to
  // the right. At the full height of 54 they begin at 8 and 3, inside the 66 of the Svg; a taller
  // scale would have to keep the back edge above 0.
  const [front, back] = [62 - height, 57 - height];
  return (
    <>
      <Rect x={2} y={front} width={21} height={height} fill={BAR.front} />
      <Polygon points={`2,${front} 9,${back} 30,${back} 23,${front}`} fill={BAR.top} />
      <Polygon points={`23,${front} 30,${back} 30,57 23,62`} fill={BAR.side} />
    </>
  );
}

/**
 * The transparent border of day reserves its width from the start, so a selected look that colours
 * the border need not shift the neighbouring days.
 */
const styles = StyleSheet.create({
  // Seven fingers' widths need all of a narrow phone.
  card: { gap: 0, paddingHorizontal: space.xxs, paddingTop: 0, paddingBottom: space.md },
  week: { flexDirection: 'row' },
  spread: { gap: space.xs },
  day: {
    alignItems: 'center',
    paddingVertical: space.xs,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  roomy: { paddingHorizontal: space.md },
  legend: { marginTop: space.sm },
  chart: { gap: space.sm, marginTop: space.lg },
  column: { flex: 1, alignItems: 'center' },
  inset: { paddingHorizontal: space.md },
});
