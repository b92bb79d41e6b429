/*
 * Shows one appointment with its time, status and past changes, and offers the actions its status
 * allows. A press on a mark or on the confirmed cancellation becomes a full command, built from
 * the item and handed to onSave; moving is left to the panel, which opens the booking sheet. The
 * item itself is not altered here. The history has its own store, which loads apart from the
 * appointment and can be retried by itself.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import type { AppointmentCommand } from '@/coaching/clients/createScheduleClient';
import type { ScheduleAppointment, ScheduleHistoryEntry } from '@/coaching/clients/records/schedule';
import { appointmentStatus, scheduleDate, scheduleTime } from '@/coaching/clients/scheduleFormats';
import { EditorAction } from '@/coaching/kit/EditorAction';
import { readMoment } from '@/lib/moments';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { ButtonRow } from '@/ui/ButtonRow';
import { Card } from '@/ui/Card';
import { Notice } from '@/ui/Notice';
import { DOUBLE_TAP_MS } from '@/ui/motion';
import { lines, space } from '@/ui/theme';
import { useLasting } from '@/ui/useLasting';
import { createAppointmentHistory } from './createAppointmentHistory';
import type { SheetSaving } from './sheetSaving';
import { statusTones, timesOf } from './appointmentLook';

interface ScheduleAppointmentDetailProps extends SheetSaving {
  owner: string;
  /** Give the element a key made of its id. */
  item: ScheduleAppointment;
  /** The service's clock as the day was read: it decides whether the appointment has begun. */
  serverNow: string;
  /**
   * Opens the booking sheet for this item; nothing is sent yet.
   */
  onMove: () => void;
}

/**
 * Status decides what can be done. A planned appointment can be moved or cancelled, and marked
 * once it has begun. An attended or missed one offers its marks alone, and a cancelled one just
 * its summary and history.
 */
export function ScheduleAppointmentDetail({
  owner,
  item,
  serverNow,
  busy,
  error,
  onMove,
  onSave,
}: ScheduleAppointmentDetailProps) {
  const { status } = item;

  // Builds the command at the press, so separate presses get separate request ids. Repeating an
  // unconfirmed command is the panel's work, with the id it already has.
  const send = (action: AppointmentCommand['action']) => onSave(commandFor(item, action));

  // Both times are compared as instants, so the device's clock and time zone play no part. An
  // appointment that starts at 18:00 counts as begun when the service read exactly 18:00. An
  // unreadable time parses to NaN, and the comparison then gives "not begun".
  return (
    <Body bottomInset={0} footer={!!error && <Notice kind="error" text={error} />}>
      <Card contentStyle={styles.summary}>
        <AppText variant="figure">{timesOf(item).join(' — ')}</AppText>
        <AppText tone="soft">{`${scheduleDate(item.day)} · ${item.timezone}`}</AppText>
        <AppText variant="bodyStrong" tone={statusTones[status]}>
          {appointmentStatus[status]}
        </AppText>
        <AppText variant="small" tone="muted">
          {item.workout_id
            ? 'Программа связана с записью. При переносе упражнения сохранятся.'
            : 'Запись без связанной программы.'}
        </AppText>
      </Card>
      {status !== 'cancelled' && (
        <Attendance
          status={status}
          hasBegun={Date.parse(item.starts_at) <= Date.parse(serverNow)}
          busy={busy}
          onMark={send}
        />
      )}
      {status === 'planned' && (
        <>
          <EditorAction label="Перенести дату или время" disabled={busy} onPress={onMove} />
          <Cancellation busy={busy} onConfirm={() => send('cancel')} />
        </>
      )}
      <History owner={owner} appointmentId={item.appointment_id} />
    </Body>
  );
}

/**
 * Repeats the appointment as it stands, so that nothing but the action differs: day, time, workout
 * and link are those of the item. base_revision tells the service which revision the trainer was
 * looking at. Spreading the item instead would send fields that aren't part of a command.
 */
const commandFor = (item: ScheduleAppointment, action: AppointmentCommand['action']): AppointmentCommand => ({
  request_id: crypto.randomUuid(),
  appointment_id: item.appointment_id,
  base_revision: item.revision,
  ward_id: item.ward_id,
  action,
  day: item.day,
  start_minute: item.start_minute,
  duration_minutes: item.duration_minutes,
  workout_id: item.workout_id,
  workout_revision: item.workout_revision,
  link_id: item.link_id,
  consent_revision: null,
});

/**
 * `busy` disables the marks while another command is in flight or unconfirmed.
 */
interface AttendanceProps {
  status: ScheduleAppointment['status'];
  hasBegun: boolean;
  busy: boolean;
  /**
   * Sending 'planned' takes a mark back; the other two set one.
   */
  onMark: (mark: 'attended' | 'missed' | 'planned') => void;
}

/**
 * The button of the present mark is disabled, so a press always changes something: a missed visit
 * can become attended, but not missed again. Taking the mark back depends on the status alone, not
 * on whether the visit has begun.
 */
function Attendance({ status, hasBegun, busy, onMark }: AttendanceProps) {
  return (
    <>
      {hasBegun ? (
        <ButtonRow>
          <EditorAction
            variant="success"
            label="✓ Был"
            disabled={busy || status === 'attended'}
            onPress={() => onMark('attended')}
          />
          <EditorAction
            variant="danger"
            label="× Не был"
            disabled={busy || status === 'missed'}
            onPress={() => onMark('missed')}
          />
        </ButtonRow>
      ) : (
        <AppText variant="small" tone="muted">
          Отметка посещения будет доступна после начала занятия.
        </AppText>
      )}
      {status !== 'planned' && (
        <EditorAction label="Снять отметку посещения" disabled={busy} onPress={() => onMark('planned')} />
      )}
    </>
  );
}

/**
 * Asks before cancelling, using one button for the question and the answer.
 */
function Cancellation({ busy, onConfirm }: { busy: boolean; onConfirm: () => void }) {
  // Nothing here sets it back to false. After a refused cancellation the button therefore still
  // offers the confirmation, and a new mount starts with the question.
  const [isAsked, setAsked] = useState(false);
  // The answer stands where the question was: the second tap of a double tap must not give it.
  const isSettled = useLasting(isAsked, DOUBLE_TAP_MS);
  // On the first press isAsked turns true while isSettled is still false, and the mismatch
  // disables the button. After DOUBLE_TAP_MS both are true and the confirmation can be pressed.
  return (
    <>
      <EditorAction
        variant={isAsked ? 'danger' : 'quiet'}
        label={isAsked ? 'Подтвердить отмену записи' : 'Отменить запись'}
        disabled={busy || isAsked !== isSettled}
        onPress={() => (isAsked ? onConfirm() : setAsked(true))}
      />
      {isAsked && (
        <AppText variant="small" tone="soft" aria-live="polite">
          История и программа упражнений сохранятся. Отменяется только запись на это время.
        </AppText>
      )}
    </>
  );
}

/**
 * Lists the changes, with separate buttons to retry after a failure and to fetch earlier ones.
 * Entries already loaded stay visible beside the failure message.
 */
function History({ owner, appointmentId }: { owner: string; appointmentId: string }) {
  // The initialiser runs once per mount, so renders share one store. A different owner or id would
  // need a new mount to take effect.
  const [history] = useState(() => createAppointmentHistory(owner, appointmentId));
  // Opening waits for the mount, and what open returns goes to React as the effect's cleanup.
  useEffect(() => history.open(), [history]);
  const { entries, before, message } = useSyncExternalStore(history.subscribe, history.get);
  // Entries are keyed by revision, which must therefore be unique within the list. The "earlier"
  // button depends on `before`, the store's mark that there is more to fetch.
  return (
    <View style={styles.history}>
      <AppText variant="subheading" role="heading" aria-level={2}>
        История записи
      </AppText>
      {entries.map((entry) => (
        <HistoryLine key={entry.revision} entry={entry} />
      ))}
      {!!message && <EditorAction label={`${message} Повторить`} onPress={history.reload} />}
      {!!before && <EditorAction label="Более ранние изменения" onPress={history.loadEarlier} />}
    </View>
  );
}

/**
 * Labels for the service's action names. The two workout entries name changes to the linked
 * workout, which this sheet doesn't send itself.
 */
const ACTIONS = new Map([
  ['book', 'Записан'],
  ['move', 'Перенесён'],
  ['attended', 'Отмечен: был'],
  ['missed', 'Отмечен: не был'],
  ['planned', 'Отметка посещения снята'],
  ['cancel', 'Запись отменена'],
  ['workout_updated', 'Программа обновлена'],
  ['workout_cancelled', 'Тренировка отменена'],
]);

/**
 * An action without a label is shown by its raw name, so a new kind of change still gets a line.
 */
function HistoryLine({ entry }: { entry: ScheduleHistoryEntry }) {
  const { action, day, start_minute, duration_minutes, created_at } = entry;
  // When the moment can't be read, the line is shown without the time of the change.
  const made = readMoment(created_at);
  return (
    <View style={styles.entry}>
      <AppText variant="bodyStrong">{ACTIONS.get(action) ?? action}</AppText>
      <AppText variant="small" tone="soft">
        {`${scheduleDate(day)} · ${scheduleTime(start_minute)} · ${duration_minutes} мин`}
      </AppText>
      {made && (
        <AppText variant="meta" tone="muted">
          {`${made.day}, ${made.exactTime}`}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  summary: { gap: space.xs },
  history: { gap: space.sm, marginTop: space.sm },
  entry: { gap: space.xxs, paddingLeft: space.md, borderLeftWidth: 2, borderLeftColor: lines.accent },
});
