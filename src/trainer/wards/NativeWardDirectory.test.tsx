/*
 * Drives the roster and the open ward through failures: refused or broken readings, withdrawn
 * consent, and commands whose request or answer is lost. Several tests unmount and open again, so
 * what they find afterwards comes from what was stored and not from component state. Losing a
 * request means the service never acted; losing an answer means it did and the phone doesn't know.
 * Comparing the bodies of the attempts shows whether a repeat is the same command.
 */
import { act, fireEvent, screen } from 'expo-router/testing-library';
import { leaveAndReturn, openCard, pass, press } from '@/coaching/kit/card.fixture';
import { setAppActive } from '@/platform/appState.memory';
import { pressBack } from '@/platform/backButton.memory';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { startService, type TestService } from '@testing/startService';
import { NativeWardDirectory } from './NativeWardDirectory';

const DETAIL = 'GET /coaching/workspace/detail';
const COMMAND = 'POST /coaching/workspace/command';
const NIKA = 'Открыть профиль: Вероника Лапина';
const NIKA_ID = 'usr_ward3';

let service: TestService;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setAppActive(true);
});

const open = () =>
  openCard(service, 'trainer', (owner) => (
    <NativeWardDirectory owner={owner} header={null} onSelectionChange={() => {}} />
  ));

/**
 * Counts the rows within reach; those under an open ward are hidden and left out.
 */
const rows = () => screen.queryAllByRole('button', { name: /^Открыть профиль/ }).length;

async function openWorkouts() {
  await press(NIKA);
  await press('Тренировки', 'tab');
}

test('what a ward is to the trainer decides whether they are refused, in doubt or merely closed', async () => {
  await open();
  const before = rows();
  // The fault is spent by the time of the retry, so pressing the button is enough to bring the
  // ward up.
  service.fault(DETAIL, { status: 500 });
  await press(NIKA);
  expect(screen.queryByText('Режим подопечного')).toBeNull();
  await press('Повторить проверку');
  expect(screen.getByText('Режим подопечного')).toBeOnTheScreen();

  // The same doubt about a ward who was already open: the content goes out of sight until a check
  // succeeds.
  network.online = false;
  await leaveAndReturn();
  expect(screen.queryByText('Режим подопечного')).toBeNull();
  network.online = true;
  await press('Повторить проверку');
  expect(screen.getByText('Режим подопечного')).toBeOnTheScreen();
  // Back closes the ward and not the page, so the roster must show as many rows as before.
  act(() => void pressBack());
  await pass();
  expect(rows()).toBe(before);

  // Unlike the 500 above, a 404 leaves no row within reach, and the text asks for the request to
  // be repeated.
  service.fault(DETAIL, { status: 404 });
  await press(NIKA);
  expect(rows()).toBe(0);
  expect(screen.getByText('Не удалось подтвердить результат. Повторите запрос.')).toBeOnTheScreen();
});

test('a workout that is being written waits out of the way while the ward cannot be checked', async () => {
  await open();
  await openWorkouts();
  await press('＋ Добавить тренировку');
  fireEvent.changeText(screen.getByLabelText('Название тренировки'), 'Жим');
  // The ward's next reading fails while the editor holds unsaved text; coming back to the app is
  // what sets it off.
  service.fault(DETAIL, { status: 500 });
  await leaveAndReturn();
  // Its window would lie over the button.
  expect(screen.queryByText('Новая тренировка', { includeHiddenElements: true })).toBeNull();
  await press('Повторить проверку');
  expect(screen.getByLabelText('Название тренировки')).toHaveDisplayValue('Жим');
});

test('a ward who takes their training back closes the editor, and the draft stays on the phone', async () => {
  await open();
  await openWorkouts();
  await press('＋ Добавить тренировку');
  fireEvent.changeText(screen.getByLabelText('Название тренировки'), 'Жим');
  // Lets the work started by typing run before the consent changes, since the draft is looked for
  // on disk at the end.
  await pass();
  // Leaves the trainer with food alone, so the right to the training is gone by the next reading.
  await service.control('POST /__control/coaching/consent', { ward: 'ward3', scopes: ['food.read'] });
  await leaveAndReturn();
  expect(screen.queryByLabelText('Название тренировки')).toBeNull();
  expect(screen.getByText('Доступ к тренировкам недоступен.')).toBeOnTheScreen();
  // With the consent gone, pressing the button again must not bring the editor back.
  await press('＋ Добавить тренировку');
  expect(screen.queryByLabelText('Название тренировки')).toBeNull();
  // Exactly one draft is left, its key naming the ward and its value holding the typed title.
  expect([...disk.entries].filter(([key]) => key.startsWith('coaching.draft.v1.'))).toEqual([
    [expect.stringContaining(NIKA_ID), expect.stringContaining('Жим')],
  ]);
});

test('a save that the editor has settled blocks no other card', async () => {
  const CHECK = 'Проверить предыдущее сохранение';
  const edit = async () => {
    // The label repeats from card to card; the last one is taken.
    fireEvent.press(screen.getAllByRole('button', { name: 'Изменить тренировку или дату' }).at(-1)!);
    await pass();
  };
  await service.control('POST /__control/coaching/workout', { ward: 'ward3' });
  await open();
  await openWorkouts();
  await edit();
  // The save never reaches the service, so it is still waiting when the page is opened again.
  service.fault('POST /coaching/workouts', { lose: 'request' });
  await press('Сохранить тренировку');
  screen.unmount();

  await open();
  await openWorkouts();
  // One unsettled save puts the check button on more than one card, so settling it in the editor
  // has to clear them all.
  expect(screen.getAllByRole('button', { name: CHECK }).length).toBeGreaterThan(1);
  await edit();
  await press('Проверить незавершённое сохранение');
  expect(screen.queryByRole('button', { name: CHECK })).toBeNull();
});

test('an end of coaching that never arrived opens by itself, and goes out as it was', async () => {
  const END = `POST /coaching/wards/${NIKA_ID}` as const;
  await open();
  await press(NIKA);
  await press('Действия с подопечным');
  await press('Завершить сопровождение');
  const reason = () => screen.getByLabelText('Причина завершения');
  // Four characters with the spaces, two without: too little for a reason, so the button stays
  // disabled.
  fireEvent.changeText(reason(), ' ок ');
  await pass();
  expect(screen.getByRole('button', { name: 'Подтвердить завершение' })).toBeDisabled();
  fireEvent.changeText(reason(), 'Переезд');
  await pass();
  service.fault(END, { lose: 'request' });
  await press('Подтвердить завершение');
  // Takes all component state away; the reason found below was kept outside it.
  screen.unmount();

  await open();
  await press(NIKA);
  // The form is there straight after the ward opens, without going through the menu again.
  expect(reason()).toHaveDisplayValue('Переезд');
  await press('Проверить завершение');
  expect(screen.queryByRole('button', { name: NIKA })).toBeNull();
  expect(rows()).toBeGreaterThan(0);
  // The second body equals the first, so the service can see one command sent twice and not two
  // ends.
  const [first, second] = service.attempts(END).map(({ body }) => body);
  expect(second).toEqual(first);
  expect(first).toMatchObject({ action: 'disconnect', reason: 'Переезд' });
});

test('an end of coaching whose answer was lost waits for nobody once the ward has gone', async () => {
  const waiting = () => [...disk.entries.keys()].filter((key) => key.startsWith('coaching.end.'));
  await open();
  await press(NIKA);
  await press('Действия с подопечным');
  await press('Завершить сопровождение');
  fireEvent.changeText(screen.getByLabelText('Причина завершения'), 'Переезд');
  await pass();
  // The service ends the coaching but the phone never hears of it, so the record stays behind.
  service.fault(`POST /coaching/wards/${NIKA_ID}`, { lose: 'answer' });
  await press('Подтвердить завершение');
  expect(waiting()).toHaveLength(1);
  screen.unmount();
  await open();
  expect(screen.queryByRole('button', { name: NIKA })).toBeNull();
  // The ward is no longer in the roster, so no one could open them to settle the record; opening
  // the roster clears it.
  expect(waiting()).toEqual([]);
});

test('a private name is shown everywhere once it is saved, and a waiting one goes first', async () => {
  await open();
  await press(NIKA);
  await press(/Ника, колено! ▸/);
  // Two spaces go out as an empty alias, which gives the ward their own name back.
  fireEvent.changeText(screen.getByLabelText('Псевдоним для моего кабинета'), '  ');
  await press('Привидение', 'radio');
  service.fault(COMMAND, { lose: 'request' });
  await press('Сохранить профиль');
  // While a save waits the field can't be edited, so what is shown is what will be repeated.
  expect(screen.getByLabelText('Псевдоним для моего кабинета')).toHaveProp('readOnly', true);
  await press('Проверить сохранение');
  expect(screen.getByText(/^👻 Вероника Лапина ▸/)).toBeOnTheScreen();
  // The roster must show the new sign and name as well, not just the open ward.
  act(() => void pressBack());
  await pass();
  expect(screen.getByText('👻 Вероника Лапина')).toBeOnTheScreen();
  const [first, second] = service.attempts(COMMAND).map(({ body }) => body);
  expect(second).toEqual(first);
  expect(first).toMatchObject({ kind: 'alias', alias: '', icon: 'ghost' });
});
