/*
 * Shows a trainer's calendar with the appointments of one day and runs the sheets for booking,
 * details and working hours. Data and saving come from useTrainerSchedule; this component decides
 * which sheet is open and whether its entries outlive it. Sheets hand complete commands up to
 * save, which closes the sheet after a success and leaves it open with the error otherwise. While
 * a command is being saved or waits for confirmation, the controls that would start another change
 * are disabled.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ScheduleCommand } from '@/coaching/clients/createScheduleClient';
import type { ScheduleAppointment, ScheduleDayPage } from '@/coaching/clients/records/schedule';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { TrainingCalendar } from '@/coaching/kit/TrainingCalendar';
import { coachingSchedule } from '@/coaching/transport/coachingClients';
import type { LocalDay } from '@/lib/localDay';
import { watchMember } from '@/lib/session/memberTurn';
import { AppText } from '@/ui/AppText';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { space } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import { UNCONFIRMED } from './createTrainerSchedule';
import { DaySummary, freeText, heldCount } from './DaySummary';
import { ScheduleAppointmentDetail } from './ScheduleAppointmentDetail';
import { type BookingRequest, ScheduleBookingEditor } from './ScheduleBookingEditor';
import { ScheduleDay } from './ScheduleDay';
import { ScheduleHoursEditor } from './ScheduleHoursEditor';
import { ScheduleSheet } from './ScheduleSheet';
import { forgetSheet } from './sheetEntries';
import type { SheetSaving } from './sheetSaving';
import { useTrainerSchedule } from './useTrainerSchedule';

/**
 * What the sheet shows; null stands for closed. A detail keeps the item as it was when opened. The
 * object's identity matters as well, since save uses it to recognise its own sheet.
 */
type OpenSheet =
  | { kind: 'hours' }
  | { kind: 'booking'; request: BookingRequest }
  | { kind: 'detail'; item: ScheduleAppointment };

interface NativeTrainerScheduleProps {
  /** The trainer. Give the element a key made of it. */
  owner: string;
  /**
   * Held by the parent: a pick in the calendar goes out through onDayChange and comes back here.
   */
  day: LocalDay;
  onDayChange: (day: LocalDay) => void;
  /** A new number has the day read again. */
  refreshKey?: number;
  /** By an open ward. What was done there may have changed the calendar, so it is read again afterwards. */
  isCovered?: boolean;
  /** After every change: a workout may have moved along with its appointment. */
  onSaved?: () => void;
}

/** A trainer's appointments of one day. */
export function NativeTrainerSchedule({
  owner,
  day,
  onDayChange,
  refreshKey = 0,
  isCovered = false,
  onSaved,
}: NativeTrainerScheduleProps) {
  const schedule = useTrainerSchedule(owner, day, refreshKey, isCovered);
  const { page, saving, error, pending, load } = schedule;
  const [expanded, setExpanded] = useState(false);
  const [sheet, setSheet] = useState<OpenSheet | null>(null);
  // Whether the next sheet may find the entries of the last one. It is set on closing and cleared
  // by a successful save.
  const [keepsEntries, setKeepsEntries] = useState(false);
  // A day that is read again keeps its old page on screen, so the loading text is for a missing
  // page, and then only if the wait lasts.
  const isSlow = useLasting(schedule.busy && !page);
  // A command without a confirmed outcome blocks like one in flight. Otherwise a second change
  // could be sent before it is known whether the first took effect.
  const busy = saving || pending !== null;

  // Forgetting has to come before the sheet mounts, because its form reads the kept entries as it
  // opens. After a lost save and a later refusal keepsEntries is true, so a booking reopened at
  // the same start shows what was typed.
  function openSheet(next: OpenSheet) {
    if (!keepsEntries) forgetSheet(owner);
    setSheet(next);
  }

  // Serves both the sheets and the repeat of a pending command. A falsy result changes nothing
  // here: the sheet and its entries stay for a correction.
  async function save(command: ScheduleCommand) {
    if (!(await schedule.save(command))) return;
    setKeepsEntries(false);
    // Another one may have been opened meanwhile.
    setSheet((shown) => (shown === sheet ? null : shown));
    onSaved?.();
  }

  // Closing doesn't cancel a save in flight. With such a save, or one left unconfirmed, the
  // entries are kept; in other cases the next sheet starts anew.
  function closeSheet() {
    setSheet(null);
    // Should the service refuse what waits, the trainer corrects it without entering it again.
    setKeepsEntries(busy);
    // After a refusal the day may no longer be as it is shown.
    if (error && !busy) load();
  }

  // A moved line holds no full appointment, so the details are built from the first item of its
  // history, taken as the newest.
  async function openMoved(appointmentId: string) {
    // Taken before the request, so that an answer arriving after a change of member opens nothing.
    const isSameMember = watchMember();
    try {
      // An empty history leaves `newest` undefined, and no sheet opens.
      const [newest] = (await coachingSchedule.history(owner, appointmentId)).items;
      // Never in the place of a sheet that was opened meanwhile.
      if (newest && isSameMember()) setSheet((shown) => shown ?? { kind: 'detail', item: newest });
    } catch {
      // A failed read opens no sheet; the day is read again instead.
      load();
    }
  }

  // An error has one place at a time: in the open sheet, or else in the panel with a button that
  // reads the day again. The pending button sends the stored command itself, which keeps its
  // request_id. The sheet needs both a choice and a page, so it hides while the page is missing.
  return (
    <Card>
      <View style={styles.head}>
        <View style={styles.titles}>
          <AppText variant="eyebrow" tone="accentSoft">
            РАСПИСАНИЕ
          </AppText>
          <AppText variant="heading" role="heading" aria-level={2}>
            Календарь подопечных
          </AppText>
        </View>
        <AppText variant="figure" tone="accent">
          {page ? heldCount(page) : '—'}
        </AppText>
      </View>
      <TrainingCalendar
        value={day}
        marks={schedule.marks}
        disabled={busy}
        onMonthChange={schedule.loadMonth}
        onChange={(next) => {
          // The date goes to the parent; expanding is local, so that a picked day shows its
          // appointments without another press.
          onDayChange(next);
          setExpanded(true);
        }}
      />
      {page && <DaySummary page={page} />}
      {isSlow && <AppText tone="muted">Загружаем расписание…</AppText>}
      {!!error && !sheet && (
        <Notice
          kind="warning"
          text={error}
          action={{ label: 'Повторить проверку расписания', busy: schedule.busy || saving, onPress: load }}
        />
      )}
      {pending && (
        <EditorAction
          variant="primary"
          label="Проверить сохранение предыдущей записи"
          busy={saving}
          onPress={() => void save(pending)}
        />
      )}
      <EditorAction
        variant="quiet"
        label={`${expanded ? '▾ Свернуть' : '▸ Раскрыть'} день${page ? freeText(page) : ''}`}
        onPress={() => setExpanded(!expanded)}
      />
      {expanded && page && (
        <ScheduleDay
          page={page}
          busy={busy}
          onBook={(start, minutes) =>
            openSheet({ kind: 'booking', request: { start, minutes, appointment: null } })
          }
          onHours={() => openSheet({ kind: 'hours' })}
          onOpen={(item) => openSheet({ kind: 'detail', item })}
          onOpenMoved={(id) => void openMoved(id)}
        />
      )}
      <ScheduleSheet
        open={sheet !== null && page !== null}
        title={sheet ? titleOf(sheet) : ''}
        tall={sheet?.kind === 'booking' && !sheet.request.appointment}
        onClose={closeSheet}
      >
        {sheet && page && (
          <SheetContent
            sheet={sheet}
            owner={owner}
            page={page}
            day={day}
            busy={busy}
            saving={saving}
            error={pending && !saving ? UNCONFIRMED : error}
            onSave={(command) => void save(command)}
            onMove={(appointment) =>
              openSheet({ kind: 'booking', request: { start: appointment.start_minute, appointment } })
            }
          />
        )}
      </ScheduleSheet>
    </Card>
  );
}

/**
 * A booking request that carries an appointment is a move, and its title says so.
 */
function titleOf(sheet: OpenSheet): string {
  if (sheet.kind === 'hours') return 'Рабочие часы дня';
  if (sheet.kind === 'detail') return sheet.item.display_name;
  return sheet.request.appointment ? 'Перенести запись' : 'Записать подопечного';
}

/**
 * The saving state and onSave come from SheetSaving and pass through to whichever sheet is shown.
 */
interface SheetContentProps extends SheetSaving {
  sheet: OpenSheet;
  owner: string;
  page: ScheduleDayPage;
  day: LocalDay;
  onMove: (item: ScheduleAppointment) => void;
}

/**
 * `rest` carries owner, busy, saving, error and onSave. Anything added to the props and not taken
 * out here reaches all three sheets.
 */
function SheetContent({ sheet, page, day, onMove, ...rest }: SheetContentProps) {
  if (sheet.kind === 'hours') return <ScheduleHoursEditor page={page} {...rest} />;
  if (sheet.kind === 'booking') {
    return <ScheduleBookingEditor day={day} request={sheet.request} zone={page.timezone} {...rest} />;
  }
  // Hours and booking have returned above, so TypeScript narrows the sheet to a detail. The
  // service's time comes from the page, not from the device.
  const { item } = sheet;
  return (
    <ScheduleAppointmentDetail
      item={item}
      serverNow={page.server_now}
      onMove={() => onMove(item)}
      {...rest}
    />
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-end', gap: space.md },
  titles: { flex: 1, gap: space.xxs },
});
