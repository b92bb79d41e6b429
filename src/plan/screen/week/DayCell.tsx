/*
 * Draws one day of the strip: a tile that opens the day and, in its corner, either a button that
 * completes the training or a sign that the day is done. The values arrive ready from dayCells,
 * and both presses go back to the tab's actions with the day's row and date. The sending flag also
 * comes from outside, so the cell holds no state. DayStrip uses the width computed here to work
 * out how far to scroll.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, space, surfaces, tones, TOUCH_SIZE, withOpacity } from '@/ui/theme';
import { useShortScreen } from '@/ui/useShortScreen';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { PlanTabActions } from '../../state/planTabState';
import type { DayCellValues } from './dayCells';

const { colors } = vmPremiumTheme;
/**
 * The pointer is a box without content whose side borders are transparent, so the coloured top
 * border shows as a triangle twice this wide and once this high.
 */
const POINTER_SIZE = 5;
/** The least that may be pressed. */
const CORNER_SIZE = 24;

/**
 * Grows with the text but never falls below the touch size. At scale 1 the formula gives 48, at
 * 1.5 it gives 66. DayStrip multiplies the same value by a number of cells, so a cell laid out by
 * another rule would make it scroll to the wrong place.
 */
export const cellWidthAt = (textScale: number) => Math.max(TOUCH_SIZE, 12 + 36 * textScale);

interface DayCellProps extends DayCellValues {
  /**
   * One flag for the whole strip, not for this day. It shows only in a cell whose mark is
   * 'complete'.
   */
  isCompleting: boolean;
  onPress: PlanTabActions['pressDay'];
  onComplete: PlanTabActions['completeDay'];
}

/** Each state has a shape beside its tint: today a filled date, a preview a broken edge, the open day a pointer. */
export function DayCell(props: DayCellProps) {
  // A cell may be today, a preview and open at once. The styles are applied in that order, so the
  // open day's colours win, while a preview keeps its dashed edge because the open style sets no
  // border style.
  const { row, ymd, title, dateLabel, spoken, isToday, isPreview, isExpanded, mark } = props;
  const { isCompleting, onPress, onComplete } = props;
  const shortScreen = useShortScreen();
  // A minimum and not a fixed width: the cell also has flex 1, so the days spread out when the
  // strip has room to spare.
  const minWidth = cellWidthAt(useTextScale());

  return (
    <View style={[styles.cell, { minWidth }]}>
      <Tappable
        aria-label={spoken}
        aria-expanded={isExpanded}
        style={styles.area}
        onPress={() => onPress(row, ymd)}
      >
        <View
          style={[
            styles.tile,
            shortScreen && styles.lowTile,
            isToday && styles.today,
            isPreview && styles.preview,
            isExpanded && styles.expanded,
          ]}
        >
          <Icon
            name={isExpanded ? 'calendar-check-outline' : 'calendar-blank-outline'}
            size={16}
            color={isExpanded ? colors.red : isToday ? colors.champagne : colors.silver}
          />
          <AppText variant="smallStrong" numberOfLines={1}>
            {title}
          </AppText>
          <AppText
            variant="meta"
            tone={isToday ? 'onAccent' : 'muted'}
            style={[styles.date, isToday && styles.todayDate]}
          >
            {dateLabel}
          </AppText>
        </View>
        <View style={[styles.pointer, isExpanded && styles.pointing]} />
      </Tappable>
      {mark === 'complete' && (
        <CompleteButton isSending={isCompleting} onPress={() => onComplete(row, ymd)} />
      )}
      {mark === 'done' && (
        <View testID="day-done" style={[styles.corner, styles.untouchable]}>
          <View style={[styles.circle, styles.done]}>
            <Icon name="check" size={12} tone="onAccent" />
          </View>
        </View>
      )}
    </View>
  );
}

/**
 * Sits beside the day's pressable area and not inside it, so a press completes the training
 * without also opening the day. While sending it is disabled, which stops a second press from
 * sending again, and its icon turns to dots.
 */
function CompleteButton({ isSending, onPress }: { isSending: boolean; onPress: () => void }) {
  return (
    <Tappable
      aria-label="Отметить тренировку выполненной"
      aria-busy={isSending}
      disabled={isSending}
      style={styles.corner}
      onPress={onPress}
    >
      <View style={[styles.circle, styles.toComplete]}>
        <Icon name={isSending ? 'dots-horizontal' : 'check'} size={14} tone="accent" />
      </View>
    </Tappable>
  );
}

/**
 * The tile and the pointer have transparent borders from the start, so a change of state recolours
 * them without moving anything. The done sign lets touches through, so that corner still opens the
 * day.
 */
const styles = StyleSheet.create({
  cell: { flex: 1 },
  area: { flexGrow: 1, paddingHorizontal: space.xxs, paddingTop: space.sm },
  tile: {
    flexGrow: 1,
    alignItems: 'center',
    paddingTop: space.sm,
    paddingBottom: 6,
    borderRadius: space.md,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: surfaces.control,
  },
  lowTile: { paddingTop: space.xs, paddingBottom: space.xs },
  today: { borderColor: withOpacity(tones.success, 0.45), backgroundColor: surfaces.success },
  preview: {
    borderStyle: 'dashed',
    borderColor: lines.accent,
    backgroundColor: withOpacity(tones.accent, 0.06),
  },
  expanded: { borderColor: withOpacity(colors.red, 0.75), backgroundColor: surfaces.danger },
  date: { paddingHorizontal: space.xs, borderRadius: radius.pill },
  todayDate: { fontWeight: '500', backgroundColor: tones.accent },
  pointer: {
    alignSelf: 'center',
    borderWidth: POINTER_SIZE,
    borderBottomWidth: 0,
    borderColor: 'transparent',
  },
  pointing: { borderTopColor: colors.red },
  corner: {
    position: 'absolute',
    top: 0,
    right: 0,
    minWidth: CORNER_SIZE,
    minHeight: CORNER_SIZE,
    alignItems: 'flex-end',
    justifyContent: 'flex-start',
  },
  untouchable: { pointerEvents: 'none' },
  circle: { padding: space.xxs, borderRadius: radius.pill, borderWidth: 1 },
  done: { marginTop: 1, borderColor: surfaces.card, backgroundColor: tones.success },
  toComplete: { borderColor: tones.accent, backgroundColor: surfaces.raised },
});
