/*
 * Shows the day picked in the calendar: its date, exercise, sets and rest between them, or a short
 * note for a day of rest. The sets come from the day's check-in if there is one, otherwise from
 * its plan, and both are brought to the same shape so that one piece of markup draws them. The
 * status follows savedAs instead, which is passed in separately. The card changes nothing itself
 * and reports only the wish to open the form, through onOpen.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { IconRing } from '@/ui/IconRing';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { StrengthCalendarDay } from '../calendar/strengthCalendar';
import type { StrengthCheckinDraft } from '../checkin/checkinDraft';
import { getStrengthRestMeta } from '../day/strengthRest';
import { looks } from '../looks';
import { dateLabel, setLoad } from './journalFormats';
import { STATUS_LOOKS } from './statusLooks';

interface SelectedDayCardProps {
  /**
   * isWork decides between the sets and the rest note, while checkin and strength supply what the
   * tiles show.
   */
  day: StrengthCalendarDay;
  /** What the saved form says; empty while the day has none, or it was changed since. */
  savedAs: StrengthCheckinDraft['done'];
  /**
   * Changes the waiting status to a planned one and hides the button, so no result is asked for
   * ahead of its day.
   */
  future: boolean;
  /**
   * Called from the button that appears only on a work day that is not in the future and has no
   * saved form.
   */
  onOpen: () => void;
}

/** The day's main button is pinned to the foot of the screen. */
export function SelectedDayCard({ day, savedAs, future, onOpen }: SelectedDayCardProps) {
  const largeText = useLargeText();
  // The keys are the values of savedAs, the empty string included, so a day without a saved form
  // finds its words without a separate branch.
  const statuses = {
    done: '✓ Тренировался',
    failed: 'Пропуск',
    '': future ? 'Запланировано' : 'Ожидает результата',
  };
  // A check-in with an empty list of sets gives no tiles and does not fall back to the plan, since
  // ?? passes over null and undefined only. With neither source, tiles is undefined and nothing is
  // drawn. A set without repetitions shows a dash.
  const tiles =
    day.checkin?.sets.map((set) => ({ reps: set.actual_reps, load: setLoad(set) })) ??
    day.strength?.work_sets.map((set) => ({ reps: set.reps, load: set.label || 'По плану' }));
  return (
    <Card>
      <View style={looks.tight}>
        <View style={looks.ends}>
          <AppText variant="small" tone="muted">
            {dateLabel(day.ymd)}
          </AppText>
          {/* A day of rest waits for no result. */}
          {day.isWork && (
            <AppText variant="smallStrong" color={STATUS_LOOKS[savedAs ? 'done' : 'planned'].color}>
              {statuses[savedAs]}
            </AppText>
          )}
        </View>
        <AppText variant="subheading" role="heading" aria-level={2}>
          {day.strength?.exercise_title || 'День отдыха'}
        </AppText>
      </View>
      {day.isWork ? (
        <>
          <View style={styles.tiles}>
            {tiles?.map(({ reps, load }, at) => (
              <View key={at} style={[looks.box, styles.tile, largeText && styles.wide]}>
                <AppText variant="meta" tone="muted">
                  {at + 1} подход
                </AppText>
                <AppText variant="figure">
                  {reps ?? '—'} <AppText variant="small">повт.</AppText>
                </AppText>
                <AppText variant="meta" tone="soft">
                  {load}
                </AppText>
              </View>
            ))}
          </View>
          <AppText variant="small" tone="muted">
            Отдых между подходами · {getStrengthRestMeta(day).label}
          </AppText>
          {!savedAs && !future && (
            <Button variant="quiet" label="Записать результат или пропуск" onPress={onOpen} />
          )}
        </>
      ) : (
        <View style={styles.rest}>
          {!largeText && <IconRing name="weather-night" />}
          <AppText variant="small" tone="soft" style={looks.grow}>
            Восстановление. Выбери тренировочный день в календаре.
          </AppText>
        </View>
      )}
    </Card>
  );
}

/**
 * At a basis of 30% no more than three tiles fit in a row, as a fourth would bring it to 120%, and
 * flexGrow shares out the width that is left. With large text, wide gives each tile its own row.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  tile: { flexGrow: 1, flexBasis: '30%', gap: 0 },
  wide: { flexBasis: '100%' },
  rest: { flexDirection: 'row', alignItems: 'center', gap: space.md },
});
