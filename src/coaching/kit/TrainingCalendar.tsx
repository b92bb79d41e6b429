/*
 * Shows the chosen day as a field that opens a sheet with one month to choose from. Opening the
 * sheet or pressing an arrow sets the shown month and tells the parent, which can then supply
 * marks for it; choosing a day closes the sheet and reports the day. The month and the open flag
 * are the only state here, while the chosen day belongs to the parent. Days are zero-padded
 * year-month-day strings, so slices give their parts and a plain string comparison puts them in
 * order.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatDay, type LocalDay } from '@/lib/localDay';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Icon } from '@/ui/Icon';
import { IconButton } from '@/ui/IconButton';
import { Sheet } from '@/ui/Sheet';
import { Tappable } from '@/ui/Tappable';
import { lines, radius, selectedLook, space, surfaces, type Tone, TOUCH_SIZE } from '@/ui/theme';
import { localDay, monthDays, monthStart } from './monthDays';
import { trainingLabel } from './trainingLabel';

/**
 * Indexed from 0 while months in a day string count from 1, so "12" becomes index 11, Декабрь.
 */
const MONTHS = 'Январь Февраль Март Апрель Май Июнь Июль Август Сентябрь Октябрь Ноябрь Декабрь'.split(' ');
/**
 * The order sets the columns of the grid: the first cell of each week stands under Пн.
 */
const WEEKDAYS = ['Пн', 'Вт', 'Ср', 'Чт', 'Пт', 'Сб', 'Вс'];

/**
 * Keyed by the same day strings as the cells. A day without an entry is drawn as one without
 * training.
 */
export type DayMarks = Partial<Record<string, string>>;

interface TrainingCalendarProps {
  value: LocalDay;
  /**
   * Also called when the day that is chosen already is pressed again.
   */
  onChange: (day: LocalDay) => void;
  /** Only keeps it closed. */
  disabled?: boolean;
  /** The training status of days: "completed", "skipped", or another for what is planned. */
  marks?: DayMarks;
  /** Told a day of the month that is shown: the value when it opens, later the 1st. */
  onMonthChange?: (day: LocalDay) => void;
  /** Earlier days can be seen but not chosen. */
  minDate?: LocalDay;
}

/** The chosen day, which opens a month to choose another. */
export function TrainingCalendar({
  value,
  onChange,
  disabled,
  marks,
  onMonthChange,
  minDate,
}: TrainingCalendarProps) {
  const [open, setOpen] = useState(false);
  // Any day of the shown month will do, as only its year and month are read. It doesn't follow a
  // later change of the value by itself; the next opening sets it.
  const [month, setMonth] = useState(value);

  // Every change of month goes through here. Setting the state alone would turn the page without
  // the parent hearing of it, and marks loaded by month would be missing.
  function show(day: LocalDay) {
    setMonth(day);
    onMonthChange?.(day);
  }

  // Leaves the month alone, since the next opening starts from the value the parent then holds.
  function choose(day: LocalDay) {
    setOpen(false);
    onChange(day);
  }

  return (
    <>
      <Tappable
        aria-label="Выбрать дату тренировки"
        accessibilityValue={{ text: formatDay(value) }}
        disabled={disabled}
        onPress={() => {
          // Returns to the month of the chosen day, whatever month was looked at before the sheet
          // was last closed. The parent is told on each opening, even if the month is the same.
          show(value);
          setOpen(true);
        }}
        style={styles.field}
        pressedStyle={styles.pressed}
      >
        <Icon name="calendar-month-outline" tone="accent" />
        <AppText variant="bodyStrong" style={styles.date}>
          {formatDay(value)}
        </AppText>
        <Icon name="chevron-down" tone="muted" />
      </Tappable>
      <Sheet
        open={open}
        title="Выберите день"
        onClose={() => setOpen(false)}
        footer={<Button variant="secondary" label="Сегодня" onPress={() => choose(localDay())} />}
      >
        <View style={styles.header}>
          <IconButton
            icon="chevron-left"
            label="Предыдущий месяц"
            onPress={() => show(monthStart(month, -1))}
          />
          <AppText variant="subheading" centered aria-live="polite" style={styles.date}>
            {`${MONTHS[Number(month.slice(5, 7)) - 1]} ${month.slice(0, 4)}`}
          </AppText>
          <IconButton
            icon="chevron-right"
            label="Следующий месяц"
            onPress={() => show(monthStart(month, 1))}
          />
        </View>
        <View>
          <View aria-hidden style={styles.week}>
            {WEEKDAYS.map((weekday) => (
              <AppText key={weekday} variant="meta" tone="muted" centered style={styles.weekday}>
                {weekday}
              </AppText>
            ))}
          </View>
          {weeksOf(month).map((week, at) => (
            <View key={at} style={styles.week}>
              {week.map((day, weekday) =>
                day ? (
                  <Day
                    key={day}
                    day={day}
                    status={marks && (marks[day] ?? '')}
                    isSelected={day === value}
                    disabled={minDate !== undefined && day < minDate}
                    onPress={choose}
                  />
                ) : (
                  <View key={weekday} style={styles.cell} />
                ),
              )}
            </View>
          ))}
        </View>
      </Sheet>
    </>
  );
}

/** Always six, so that the arrows stay under the finger from month to month. */
function weeksOf(month: LocalDay) {
  // The year goes as it is and the month from 0: "2026-12-15" asks for 2026 and 11.
  const days = monthDays(Number(month.slice(0, 4)), Number(month.slice(5, 7)) - 1);
  // Six weeks of seven make 42 cells, read in order: week 2, weekday 3 is days[17]. Past the end
  // of the list the index gives undefined, which becomes null and is drawn as an empty cell of the
  // same size.
  return Array.from({ length: 6 }, (_, week) =>
    WEEKDAYS.map((_name, weekday) => days[week * 7 + weekday] ?? null),
  );
}

interface DayProps {
  day: LocalDay;
  /** Empty for a day without training; none in a calendar without marks, which then keeps no room for them. */
  status: string | undefined;
  isSelected: boolean;
  disabled: boolean;
  onPress: (day: LocalDay) => void;
}

/**
 * The status has three cases. Undefined leaves out the line under the number, an empty string
 * fills it with a space, and a word puts its sign there and its label into what screen readers
 * say.
 */
function Day({ day, status, isSelected, disabled, onPress }: DayProps) {
  // An empty status stays an empty string here, so the mark is falsy and the space is drawn.
  // Without that space, days with no training would lose a line that marked days in the same row
  // have.
  const mark = status && markOf(status);
  return (
    <Tappable
      role="radio"
      aria-checked={isSelected}
      aria-label={formatDay(day) + (status ? `, ${trainingLabel(status)}` : '')}
      disabled={disabled}
      onPress={() => onPress(day)}
      style={[styles.cell, styles.day, isSelected && selectedLook]}
      pressedStyle={styles.pressed}
    >
      <AppText variant="bodyStrong" tone={isSelected ? 'accent' : 'text'} centered>
        {Number(day.slice(8))}
      </AppText>
      {status !== undefined && (
        <AppText variant="meta" tone={mark ? mark.tone : undefined} centered>
          {mark ? mark.sign : ' '}
        </AppText>
      )}
    </Tappable>
  );
}

/**
 * Any word other than the two named ones ends in the last case, so "partial" gets the dot just as
 * a planned training does.
 */
function markOf(status: string): { sign: string; tone: Tone } {
  if (status === 'completed') return { sign: '✓', tone: 'success' };
  if (status === 'skipped') return { sign: '×', tone: 'danger' };
  return { sign: '●', tone: 'warning' };
}

/**
 * Day cells and weekday names both take a seventh of the width. The two have to change together,
 * or the names no longer stand over their columns.
 */
const styles = StyleSheet.create({
  field: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.sm,
    paddingHorizontal: space.md,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.control,
    backgroundColor: surfaces.control,
  },
  pressed: { backgroundColor: surfaces.selected },
  date: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center' },
  week: { flexDirection: 'row' },
  cell: { width: `${100 / 7}%`, minWidth: 0, minHeight: TOUCH_SIZE },
  weekday: { width: `${100 / 7}%` },
  day: { alignItems: 'center', borderRadius: radius.control, borderWidth: 1, borderColor: 'transparent' },
});
