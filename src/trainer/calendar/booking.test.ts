/*
 * Checks the pure rules behind a booking: which existing appointment a workout leads to, which
 * start and length fit into a day, and how typed keys become a time. One sample appointment is
 * varied by spreading it, so each case shows only what differs.
 */
import type { ScheduleAppointment } from '@/coaching/clients/records/schedule';
import { fitTime, typedTime } from './bookingTime';
import { scheduleBookingLink } from './scheduleBookingLink';

const BOOKED: ScheduleAppointment = {
  appointment_id: 'a1',
  revision: 7,
  ward_id: 'w1',
  display_name: 'Марина',
  day: '2026-03-11',
  start_minute: 600,
  duration_minutes: 60,
  starts_at: '2026-03-11T07:00:00.000Z',
  timezone: 'Europe/Moscow',
  status: 'planned',
  workout_id: 'back',
  workout_revision: 3,
  link_id: 'l1',
};
const WORKOUT = { workout_id: 'back', revision: 3 };

// The fourth value is the appointment expected to be found, the fifth the error. Both can be set:
// a missed visit is still found, and refused.
test.each([
  ['a workout that is booked already', [BOOKED], WORKOUT, 'a1', /^$/],
  ['one whose booking was cancelled', [{ ...BOOKED, status: 'cancelled' as const }], WORKOUT, null, /^$/],
  ['another ward’s workout', [{ ...BOOKED, ward_id: 'w2' }], WORKOUT, null, /^$/],
  ['no workout', [BOOKED], null, null, /^$/],
  ['a visit that was marked', [{ ...BOOKED, status: 'missed' as const }], WORKOUT, 'a1', /уже отмечено/],
  ['two bookings of one workout', [BOOKED, { ...BOOKED, appointment_id: 'a2' }], WORKOUT, 'a1', /несколько/],
  ['a workout that was changed since', [BOOKED], { ...WORKOUT, revision: 4 }, 'a1', /Тренировка изменилась/],
])('a new booking of %s', (_what, ofDay, workout, appointmentId, error) => {
  const link = scheduleBookingLink(null, ofDay, workout, 'w1');
  expect(link.appointment?.appointment_id ?? null).toBe(appointmentId);
  expect(link.error).toMatch(error);
  expect(link.hint).toMatch(appointmentId ? /^Уже в календаре: 11\.03\.2026, 10:00\./ : /^$/);
});

// The end may touch midnight but not pass it: 23:00 is 1380, plus 60 gives 1440, while 23:30 gives
// 1470.
test.each([
  ['23:00', '60', true],
  ['23:30', '60', false],
  ['24:00', '15', false],
  ['9:00', '60', false],
  ['10:00', '14', false],
  ['10:00', '15', true],
  ['10:00', '360', true],
  ['10:00', '361', false],
  ['10:00', '30.5', false],
  ['10:00', '', false],
])('a booking at %s for %s minutes: %s', (start, minutes, isFit) => {
  expect(fitTime({ start, minutes }) !== null).toBe(isFit);
});

test.each([
  ['1300', '13:00'],
  ['9.30', '09:30'],
  ['13:00', '13:00'],
  ['930', '93:0'],
])('the keys of %s give %s', (keys, text) => {
  // Each key is added to the already corrected text, as in a live field: "130" becomes "13:0",
  // then "13:00".
  expect([...keys].reduce((typed, key) => typedTime(typed + key), '')).toBe(text);
});
