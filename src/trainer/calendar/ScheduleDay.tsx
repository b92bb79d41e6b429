/*
 * Lays out one day as read from the service: appointments, free gaps and notes of what has moved
 * to another day. It holds no state and sends nothing; presses go up through the callbacks, and
 * the panel opens the sheets. Booking and working hours are blocked while a change is under way,
 * but appointments and moved lines can still be opened, since that just reads.
 */
import { StyleSheet, View } from 'react-native';
import type { ScheduleAppointment, ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { appointmentStatus, scheduleDate, scheduleTime } from '@/coaching/clients/scheduleFormats';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Tappable } from '@/ui/Tappable';
import { radius, space, surfaces, tones } from '@/ui/theme';
import { statusTones, timesOf } from './appointmentLook';

/**
 * In minutes. A shorter gap is still listed, but can't be pressed; the booking sheet's notice
 * names the same minimum.
 */
const SHORTEST = 15;
/**
 * The longest booking a gap proposes; the trainer can change it in the sheet.
 */
const USUAL_MINUTES = 60;

interface ScheduleDayProps {
  page: ScheduleDayPage;
  busy: boolean;
  /**
   * Without `minutes` the booking sheet uses its own usual length.
   */
  onBook: (start: number, minutes?: number) => void;
  onHours: () => void;
  onOpen: (item: ScheduleAppointment) => void;
  /**
   * Passes the id alone: the day keeps a short note of the move, and the panel fetches the
   * appointment from its history.
   */
  onOpenMoved: (appointmentId: string) => void;
}

export function ScheduleDay({ page, busy, onBook, onHours, onOpen, onOpenMoved }: ScheduleDayProps) {
  const { hours, items, free, moved } = page;
  // The booking button proposes the start of the first gap, or the opening time when none is left.
  // A full day can still be booked, since several people may share a time. A gap proposes its own
  // length up to 60 minutes: 09:00–09:40 (540 to 580) gives 40, 09:00–12:00 gives 60, and
  // 09:00–09:10 is disabled. Gaps are keyed by their start, so two must not begin at the same
  // minute.
  return (
    <View style={styles.day}>
      <ButtonRow>
        <EditorAction
          label="＋ Записать"
          disabled={busy || hours.closed}
          onPress={() => onBook(free[0]?.start_minute ?? hours.opens)}
        />
        <EditorAction variant="quiet" label="Рабочие часы" disabled={busy} onPress={onHours} />
      </ButtonRow>
      {items.length === 0 && (
        <AppText tone="muted">
          {hours.closed
            ? 'В этот день занятия не запланированы.'
            : 'Пока нет записей. Выберите свободное время ниже.'}
        </AppText>
      )}
      {items.map((item) => (
        <Appointment key={item.appointment_id} item={item} onPress={() => onOpen(item)} />
      ))}
      {free.length > 0 && (
        <>
          <AppText variant="subheading" role="heading" aria-level={3}>
            Свободные часы
          </AppText>
          <View style={styles.gaps}>
            {free.map(({ start_minute: start, end_minute: end }) => (
              <Button
                key={start}
                compact
                variant="secondary"
                label={[start, end].map(scheduleTime).join('–')}
                disabled={busy || end - start < SHORTEST}
                onPress={() => onBook(start, Math.min(end - start, USUAL_MINUTES))}
              />
            ))}
          </View>
        </>
      )}
      {moved.map((move) => (
        <Tappable
          key={move.appointment_id}
          onPress={() => onOpenMoved(move.appointment_id)}
          style={styles.row}
          pressedStyle={styles.pressed}
        >
          <AppText variant="small" tone="accent">
            {`${move.display_name} · перенесён с ${scheduleTime(move.start_minute)} на ${scheduleDate(move.new_day)}, ${scheduleTime(move.new_start_minute)} · история ›`}
          </AppText>
        </Tappable>
      ))}
    </View>
  );
}

/**
 * The whole row is one button whose text begins with the start time, which is how the tests find
 * it.
 */
function Appointment({ item, onPress }: { item: ScheduleAppointment; onPress: () => void }) {
  // Start and end come ready as text, the same pair the detail sheet joins into its heading.
  const [start, end] = timesOf(item);
  const { display_name, status, duration_minutes, workout_id } = item;
  // The coloured bar takes its tone from the same table as the status in the detail sheet, so both
  // change together. It adds no information of its own: the status is written out beside it.
  return (
    <Tappable onPress={onPress} style={[styles.row, styles.appointment]} pressedStyle={styles.pressed}>
      <View>
        <AppText variant="bodyStrong" style={styles.time}>
          {start}
        </AppText>
        <AppText variant="small" tone="muted" style={styles.time}>
          {end}
        </AppText>
      </View>
      <View style={[styles.status, { backgroundColor: tones[statusTones[status]] }]} />
      <View style={styles.texts}>
        <AppText variant="bodyStrong">{`${display_name} ›`}</AppText>
        <AppText variant="small" tone="soft">
          {`${appointmentStatus[status]} · ${duration_minutes} мин`}
        </AppText>
        <AppText variant="small" tone="muted">
          {workout_id ? 'С программой тренировки' : 'Время зарезервировано'}
        </AppText>
      </View>
    </Tappable>
  );
}

/**
 * Tabular digits give the times equal widths, which keeps the bars and names of successive rows in
 * line. The bar stretches to the row's height, and the texts take the remaining width.
 */
const styles = StyleSheet.create({
  day: { gap: space.md },
  gaps: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  // The highlight reaches a little into the margin, so that the text lines up with what stands above it.
  row: { marginHorizontal: -space.sm, padding: space.sm, borderRadius: radius.control },
  appointment: { flexDirection: 'row', gap: space.md },
  pressed: { backgroundColor: surfaces.selected },
  time: { fontVariant: ['tabular-nums'] },
  status: { alignSelf: 'stretch', width: 3, borderRadius: radius.pill },
  texts: { flex: 1 },
});
