/*
 * Collects what a booking or a move needs and builds the command for it. Two states work together:
 * the kept form holds what the trainer entered and tapped, and the booking store holds the listed
 * wards, the accepted ward and its workouts. The form outlives the sheet while the store is made
 * anew, so on opening the kept choice is put to the store again. Saving reads time and day from
 * the form, ward and workout from the store, and the appointment to change from
 * scheduleBookingLink.
 */
import { Fragment, useEffect, useState, useSyncExternalStore } from 'react';
import type { ScheduleAppointment } from '@/coaching/clients/records/schedule';
import { scheduleTime } from '@/coaching/clients/scheduleFormats';
import { useKeptForm } from '@/coaching/commands/useKeptForm';
import { EditorInput } from '@/coaching/kit/EditorInput';
import { EditorRow } from '@/coaching/kit/EditorRow';
import { TrainingCalendar } from '@/coaching/kit/TrainingCalendar';
import { type LocalDay, readLocalDay } from '@/lib/localDay';
import { after } from '@/lib/watchedStore';
import { appState } from '@/platform/appState';
import { crypto } from '@/platform/crypto';
import { AppText } from '@/ui/AppText';
import { useLargeText } from '@/ui/useLargeText';
import { useLasting } from '@/ui/useLasting';
import { BookingProgramme } from './BookingProgramme';
import { BookingWards } from './BookingWards';
import { type BookingWard, createBooking } from './createBooking';
import { scheduleBookingLink } from './scheduleBookingLink';
import { sheetPlace } from './sheetEntries';
import { SheetForm, TimeInput } from './SheetForm';
import type { SheetSaving } from './sheetSaving';
import { fitTime } from './bookingTime';

/**
 * Counted from the last change of the search text: letters typed in quicker succession lead to one
 * listing.
 */
const SEARCH_AFTER_MS = 250;
/**
 * Used when neither the moved appointment nor the request gives a length.
 */
const USUAL_MINUTES = 60;

export interface BookingRequest {
  /**
   * In minutes from midnight: 17:30 is 1050.
   */
  start: number;
  minutes?: number;
  /** The appointment to move. */
  appointment: ScheduleAppointment | null;
}

interface ScheduleBookingEditorProps extends SheetSaving {
  owner: string;
  /** The panel's. */
  day: LocalDay;
  /**
   * Read as the sheet opens; the form takes over from there.
   */
  request: BookingRequest;
  zone: string;
}

/** Books a ward, or moves an appointment. */
export function ScheduleBookingEditor({
  owner,
  day: panelDay,
  request,
  zone,
  busy,
  saving,
  error,
  onSave,
}: ScheduleBookingEditorProps) {
  // `moved` is what separates the two modes: null books, an appointment moves.
  const { start, minutes, appointment: moved } = request;
  // Side by side, enlarged labels would break within a word.
  const Times = useLargeText() ? Fragment : EditorRow;
  // However often this sheet tries, it books one appointment.
  const [appointmentId] = useState(() => moved?.appointment_id ?? crypto.randomUuid());
  // The place is made of the appointment or "new", the panel's day and the requested start, not of
  // the edited values. Changing the time within the form therefore doesn't lose it, whereas a
  // booking opened from another gap starts with a form of its own.
  const { form, change } = useKeptForm(
    sheetPlace(owner, `${moved?.appointment_id ?? 'new'} ${panelDay} ${start}`),
    {
      day: readLocalDay(moved?.day) ?? panelDay,
      start: scheduleTime(moved?.start_minute ?? start),
      minutes: String(moved?.duration_minutes ?? minutes ?? USUAL_MINUTES),
      search: '',
      chosen: moved && wardOf(moved),
    },
  );
  const { day, search } = form;
  // One store for the life of the sheet; a new one at each render would drop the chosen ward and
  // the subscriptions.
  const [booking] = useState(() => createBooking(owner, moved));
  const state = useSyncExternalStore(booking.subscribe, booking.get);
  const { ward, workout, checking, message } = state;
  const isSlow = useLasting(checking);
  // Works out whether the selection concerns an existing appointment. Its result steers the label,
  // the notice and the command below.
  const link = scheduleBookingLink(moved, state.appointments, workout, ward?.user_id ?? '');

  // A choice from the kept form, or the ward of a moved appointment, is checked again on opening.
  // Later changes call the store from their own handlers, so running this again would repeat them.
  useEffect(() => {
    if (form.chosen) booking.choose(form.chosen, day);
    return booking.close;
    // eslint-disable-next-line react-hooks/exhaustive-deps -- Only what the sheet opens with.
  }, [booking]);

  const isNew = !moved;
  // A move has a fixed ward and needs no list. For a booking, the list is read after the delay and
  // again when the app becomes active. A changed search first stops the old timer, subscription
  // and list, so an outdated text can't start a late listing.
  useEffect(() => {
    if (!isNew) return;
    const list = () => booking.list(search);
    const stops = [
      after(SEARCH_AFTER_MS, list),
      // A ward may have taken their permission back meanwhile.
      appState.subscribe((isActive) => void (isActive && list())),
      booking.dropList,
    ];
    return () => stops.forEach((stop) => stop());
  }, [booking, isNew, search]);

  // The form remembers who was tapped, the store who is accepted. Until the store has a ward,
  // saving stays disabled.
  function choose(chosen: BookingWard) {
    change({ chosen });
    booking.choose(chosen, day);
  }

  // A moved workout goes along to the new day, so its choice stands. A moved appointment without
  // one has its ward checked for the new day. A new booking loses its ward, which has to be tapped
  // again.
  function showDay(next: LocalDay) {
    if (next === day) return;
    if (moved) {
      change({ day: next });
      if (!moved.workout_id) booking.choose(wardOf(moved), next);
    } else {
      change({ day: next, chosen: null });
      booking.chooseNobody();
    }
  }

  // Clears the notice by comparing its text, so other messages of the store stay.
  function type(entered: Partial<Pick<typeof form, 'start' | 'minutes'>>) {
    change(entered);
    // It was about the former time, and would hide what the service says of this one.
    if (message === UNFIT_TIME) booking.say('');
  }

  // A time that doesn't fit ends here with a notice and sends nothing. By that notice's rule,
  // 23:30 with 60 minutes is refused for crossing midnight.
  function save() {
    const time = fitTime(form);
    if (!time) return booking.say(UNFIT_TIME);
    // The same conditions as on the disabled button, and they let TypeScript know that a ward is
    // present.
    if (!ward || link.error) return;
    // A press gets a new request_id, but the appointment id stays, so a corrected second try
    // doesn't create another appointment. If the link found an existing appointment, its id and
    // revision are used and the action is a move, even in a sheet opened for booking. Otherwise
    // the revision is 0.
    onSave({
      request_id: crypto.randomUuid(),
      appointment_id: link.appointment?.appointment_id ?? appointmentId,
      base_revision: link.appointment?.revision ?? 0,
      ward_id: ward.user_id,
      action: link.appointment ? 'move' : 'book',
      day,
      ...time,
      workout_id: workout?.workout_id ?? null,
      workout_revision: workout?.revision ?? null,
      link_id: ward.link_id ?? '',
      consent_revision: ward.consent_revision,
    });
  }

  // The order matters: a message of the store hides the service's error, which in turn hides the
  // link's.
  const notice = message || error || link.error;
  // Built once and placed below: under the name when moving, inside the list of wards when
  // booking.
  const programme = ward ? (
    <BookingProgramme
      workouts={state.workouts}
      workout={workout}
      hint={link.hint}
      isFixed={!!moved?.workout_id}
      disabled={busy}
      onChoose={booking.chooseWorkout}
    />
  ) : (
    isSlow && <AppText tone="muted">Проверяем тренировку…</AppText>
  );
  return (
    <SheetForm
      notice={notice}
      saveLabel={saveLabel({ isNew, hasWorkout: !!workout, isFound: !!link.hint })}
      saving={saving}
      disabled={busy || checking || !ward || !!link.error}
      onSave={save}
    >
      <AppText variant="small" tone="muted">
        {`Время тренера · ${zone}. На одно время можно записать несколько человек.`}
      </AppText>
      <TrainingCalendar value={day} disabled={busy} onChange={showDay} />
      <Times>
        <TimeInput
          label="Начало · ЧЧ:ММ"
          value={form.start}
          disabled={busy}
          onChange={(start) => type({ start })}
        />
        <EditorInput
          label="Длительность · минут"
          numeric
          maxLength={3}
          value={form.minutes}
          disabled={busy}
          onChange={(text) => type({ minutes: text })}
        />
      </Times>
      {moved ? (
        <>
          <AppText variant="subheading" role="heading" aria-level={2}>
            {moved.display_name}
          </AppText>
          {programme}
        </>
      ) : (
        <BookingWards
          candidates={state.candidates}
          hasMore={!!state.cursor}
          search={search}
          tapped={form.chosen}
          isChosen={!!ward}
          disabled={busy}
          onSearch={(text) => change({ search: text })}
          onChoose={choose}
          onMore={() => booking.list(search, state.cursor)}
        >
          {programme}
        </BookingWards>
      )}
    </SheetForm>
  );
}

/**
 * An appointment knows just the id and name of its ward. The optional fields stay unset, which is
 * why save has a fallback for link_id.
 */
const wardOf = ({ ward_id, display_name }: ScheduleAppointment): BookingWard => ({
  user_id: ward_id,
  display_name,
});

/**
 * Also serves as a marker: type() recognises its own notice by this exact text.
 */
const UNFIT_TIME = 'Укажите время ЧЧ:ММ и длительность от 15 до 360 минут в пределах одного дня.';

/**
 * A found appointment turns a booking into setting its time, and a move names the workout if one
 * goes along.
 */
function saveLabel({
  isNew,
  hasWorkout,
  isFound,
}: {
  isNew: boolean;
  hasWorkout: boolean;
  isFound: boolean;
}) {
  if (isNew) return isFound ? 'Сохранить время занятия' : 'Сохранить запись';
  return hasWorkout ? 'Перенести запись и тренировку' : 'Перенести запись';
}
