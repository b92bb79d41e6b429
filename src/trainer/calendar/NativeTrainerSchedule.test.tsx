/*
 * Drives the trainer's schedule panel through whole scenarios against a test service: booking,
 * moving, marking, cancelling and setting hours. A scenario opens the panel for a trainer, expands
 * the day and then presses controls by their Russian labels. Outcomes are read from the screen,
 * from the bodies of the save requests and from the commands left in the key-value store. Faults,
 * a held answer and leaving the app produce the states that lie between a press and its
 * confirmation.
 */
import { fireEvent, screen } from 'expo-router/testing-library';
import { useState } from 'react';
import { leaveAndReturn, openCard, pass, press } from '@/coaching/kit/card.fixture';
import { localDay } from '@/coaching/kit/monthDays';
import type { LocalDay } from '@/lib/localDay';
import { setAppActive } from '@/platform/appState.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { startService, type TestService } from '@testing/startService';
import { NativeTrainerSchedule } from './NativeTrainerSchedule';

const SAVE = 'POST /coaching/schedule/appointments';
const HISTORY = 'GET /coaching/schedule/history';
const CHECK = 'Проверить сохранение предыдущей записи';
const MARINA = 'Марина, вечер';

let service: TestService;

// The clock is set before anything renders, because Panel takes its default day from localDay().
// The dates in the tests hang on it: 12.03.2026 is a later day to move to, 10 March a day whose
// visits have begun.
beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T06:30:00Z') });
  service = startService();
  setAppActive(true);
});

/**
 * The schedule doesn't hold its own day, so this parent does. Without the state, a date picked in
 * the calendar would have no effect.
 */
function Panel({ owner, first = localDay() }: { owner: string; first?: LocalDay }) {
  const [day, setDay] = useState(first);
  return <NativeTrainerSchedule owner={owner} day={day} onDayChange={setDay} />;
}

/**
 * An undefined `first` falls through to Panel's default. The day starts collapsed, and its
 * appointments and buttons exist only after this press.
 */
async function open(first?: LocalDay) {
  await openCard(service, 'trainer', (owner) => <Panel owner={owner} first={first} />);
  await press(/Раскрыть/);
}

async function type(label: string, text: string) {
  fireEvent.changeText(screen.getByLabelText(label), text);
  await pass();
}

/**
 * Save commands that still wait for a confirmed outcome, found by the prefix of their keys.
 */
const stored = () => [...disk.entries.keys()].filter((key) => key.startsWith('coaching.schedule.pending'));
/**
 * What was sent, in order of the attempts, so that a repeat can be compared with the first try.
 */
const bodies = () => service.attempts(SAVE).map(({ body }) => body);

// A lost attempt leaves the command pending, and closing the sheet then keeps its entries. The
// repeat is refused, which settles the command, but the entries must survive that too.
test('what the service refuses after its first answer was lost need not be entered again', async () => {
  await open();
  await press('＋ Записать');
  await press(MARINA, 'radio');
  await press('Пока без программы', 'radio');
  // Typed without a colon; the field shows 17:30. With the usual 60 minutes this runs to 18:30 and
  // so overlaps Marina's appointment at 18:00.
  await type('Начало · ЧЧ:ММ', '1730');
  service.fault(SAVE, { lose: 'request' });
  await press('Сохранить запись');
  expect(screen.getByText(/^Не удалось подтвердить сохранение/)).toBeOnTheScreen();
  await leaveAndReturn();
  expect(screen.getByText(/^Не удалось подтвердить сохранение/)).toBeOnTheScreen();
  await press('Закрыть панель расписания');
  expect(screen.getByRole('button', { name: '＋ Записать' })).toBeDisabled();

  await press(CHECK);
  expect(screen.getByText(/уже есть запись на пересекающееся время/)).toBeOnTheScreen();
  // The repeat must carry the same body, request_id included, and not a newly built command.
  expect(bodies()[1]).toEqual(bodies()[0]);
  expect(stored()).toEqual([]);
  await press('＋ Записать');
  expect(screen.getByLabelText('Начало · ЧЧ:ММ')).toHaveDisplayValue('17:30');
  expect(screen.getByRole('radio', { name: `✓ ${MARINA}` })).toBeOnTheScreen();
});

// A definite refusal (403, 422) removes the stored command. After a 500 the outcome is unknown, so
// one command stays to be checked again.
test.each([
  [403, 'Нет доступа к этой записи.', 0],
  [422, 'Запись изменилась. Закройте панель и обновите день.', 0],
  [500, /^Не удалось подтвердить сохранение/, 1],
])(
  'after a %i the trainer reads why, and only what may still be saved waits',
  async (status, text, waiting) => {
    await open();
    await press(/^19:30/);
    // The second tap of a double tap doesn't confirm it.
    fireEvent.press(screen.getByRole('button', { name: 'Отменить запись' }));
    // This press comes before the double-tap delay has run out and finds the button disabled,
    // hence no request. The same press further down is the one that confirms.
    await press('Подтвердить отмену записи');
    expect(bodies()).toEqual([]);
    service.fault(SAVE, { status });
    await press('Подтвердить отмену записи');
    expect(screen.getByText(text)).toBeOnTheScreen();
    expect(stored()).toHaveLength(waiting);
  },
);

test('a ward who takes their training back while the sheet is open can no longer be chosen', async () => {
  await open();
  await press('＋ Записать');
  expect(screen.getByRole('radio', { name: 'Ника, колено!' })).toBeOnTheScreen();
  // The new scopes leave out training. The open sheet learns of it on return, when the app becomes
  // active and the wards are listed again.
  await service.control('POST /__control/coaching/consent', { ward: 'ward3', scopes: ['food.read'] });
  await leaveAndReturn();
  expect(screen.queryByRole('radio', { name: 'Ника, колено!' })).toBeNull();
  expect(screen.getByRole('radio', { name: MARINA })).toBeOnTheScreen();
});

test('an appointment is moved with its workout, and the day it has left tells where to', async () => {
  await open();
  await press(/^18:00/);
  await press('Перенести дату или время');
  // Two calendars are mounted, the panel's and the sheet's. The second button belongs to the
  // sheet.
  const [, inSheet] = screen.getAllByRole('button', { name: 'Выбрать дату тренировки' });
  fireEvent.press(inSheet!);
  await pass();
  // The test's tree takes the month for a part of the window that it covers.
  fireEvent.press(screen.getByLabelText('12.03.2026', { includeHiddenElements: true }));
  await pass();
  await press('Перенести запись и тренировку');
  expect(bodies()).toEqual([
    expect.objectContaining({ action: 'move', day: '2026-03-12', workout_id: expect.any(String) }),
  ]);
  // The line the left day shows in place of the appointment: old time, new date and new time. Here
  // the date alone has changed.
  const moved = `${MARINA} · перенесён с 18:00 на 12.03.2026, 18:00 · история ›`;
  await press(moved);
  expect(screen.getByText('Перенесён')).toBeOnTheScreen();

  await press('Закрыть панель расписания');
  // The history answer is held back while the trainer opens a booking. Once released, it must not
  // replace that sheet with the appointment's details.
  const history = service.hold(HISTORY);
  await press(moved);
  await press('＋ Записать');
  history.release();
  await pass();
  expect(screen.getByLabelText('Начало · ЧЧ:ММ')).toBeOnTheScreen();
});

test('a visit is marked once it has begun, and a marked one can be neither moved nor cancelled', async () => {
  await open('2026-03-10' as LocalDay);
  await press(/^11:30/);
  // The visit is already marked as missed, so that mark can't be chosen again, while the opposite
  // one can.
  expect(screen.getByRole('button', { name: '× Не был' })).toBeDisabled();
  expect(screen.queryByRole('button', { name: 'Отменить запись' })).toBeNull();
  await press('✓ Был');
  expect(screen.getByRole('button', { name: /^11:30/ })).toHaveTextContent(/Был · 60 мин/);
});

// The first refusal is about the order of the two times, the second about appointments that the
// closed day would leave outside. The 15th has none, so closing it succeeds and booking is
// disabled there.
test('hours that would leave appointments outside are refused; a free day is closed', async () => {
  await open();
  await press('Рабочие часы');
  await type('С · ЧЧ:ММ', '21:00');
  await press('Сохранить часы');
  expect(screen.getByText('Начало рабочего дня должно быть раньше конца.')).toBeOnTheScreen();
  await type('С · ЧЧ:ММ', '0900');
  await press('Отметить выходным');
  await press('Сохранить часы');
  expect(screen.getByText(/^В этих часах есть записи/)).toBeOnTheScreen();
  await press('Закрыть панель расписания');

  await press('Выбрать дату тренировки');
  await press(/^15\.03\.2026/, 'radio');
  await press('Рабочие часы');
  await press('Отметить выходным');
  await press('Сохранить часы');
  expect(screen.getByText('В этот день занятия не запланированы.')).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: '＋ Записать' })).toBeDisabled();
});
