/*
 * Runs the whole progress page against a test service, with network, disk, gallery and app state
 * held in memory. Each test signs a member in, opens the page and works it by visible labels, then
 * looks at the screen and at the requests that the service has received. Time is faked and moves
 * only when a helper advances it, so each step has to go through pass before its result can be
 * seen.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { disk } from '@/platform/keyValueStore.memory';
import { gallery } from '@/platform/photos.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { NativeWardProgress } from './NativeWardProgress';

const MEASURE = 'POST /coaching/workspace/measurements';
const REPORT = 'POST /coaching/workspace/weekly-report';
const ANALYSE = 'POST /upload-photos/';
const PHOTO = 'POST /coaching/workspace/photo-reports';
const READ = 'GET /coaching/workspace/progress';

let service: TestService;

beforeEach(() => {
  // The expected days, such as 11.03.2026, follow from this clock.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setReducedMotion(true);
  setAppActive(true);
});

/**
 * The async form also lets promises settle between timers, so answers and the renders that they
 * cause are done when it returns.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

/**
 * Only the ward opens the page as their own, with weekly reports; a trainer gets neither flag.
 */
async function open(who = 'ward', ward = 'usr_ward') {
  await signIn(service, who);
  const isOwn = who === 'ward';
  const Progress = () => <NativeWardProgress ward={ward} self={isOwn} weekly={isOwn} />;
  const view = renderRouter({ _layout: () => <Stack />, index: Progress }, { initialUrl: '/' });
  await pass();
  return view;
}

async function press(name: string | RegExp) {
  fireEvent.press(screen.getByRole('button', { name }));
  await pass();
}

/**
 * Doesn't wait, unlike press: typing changes the form at once and asks nothing of the service.
 */
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const field = (label: string) => screen.getByLabelText(label);

/**
 * The pause between the two changes lets the page react to being left before it comes back.
 */
async function leaveAndReturn() {
  act(() => setAppActive(false));
  await pass();
  act(() => setAppActive(true));
  await pass();
}

async function openReport() {
  // Moves the plan to a day on which the report is due. It has to come before the page is opened,
  // since the page takes the due day from what it reads then.
  await service.control('POST /__control/plan/day', { email: 'ward', week_index: 2, day_index: 6 });
  await open();
  await press('Недельный отчёт · фото и замеры ↗');
  await press('Добавить недельный отчёт');
  for (const [label, text] of Object.entries(BODY)) type(label, text);
}

/**
 * The weight has a decimal comma, so the tests that expect 61.5 also cover the parsing.
 */
const BODY = {
  'Вес, кг': '61,5',
  'Талия, см': '70',
  'Шея, см': '32',
  'Бёдра, см': '95',
  'Грудь, см': '88',
  'Бицепс, см': '27',
};

test("Monday's weight that got no answer is shown in place of Tuesday's, and both arrive", async () => {
  await open();
  await press('Карта замеров и история ↗');
  await press('＋ Добавить замер');
  type('Вес, кг', '61,5');
  // Leaving the app isn't closing the panel, so what was typed has to survive it.
  await leaveAndReturn();
  expect(field('Вес, кг')).toHaveDisplayValue('61,5');
  network.online = false;
  await press('Сохранить замер');
  expect(screen.getByText(/Нет связи/)).toBeOnTheScreen();
  // The command now waits for its answer, and the fields are locked so that they can't differ from
  // what will be sent again.
  expect(field('Вес, кг')).toHaveProp('readOnly', true);

  network.online = true;
  await press('Закрыть панель');
  await press('Карта замеров и история ↗');
  // The point in place of the comma shows that the field now displays the waiting command's number
  // and no longer the typed text.
  expect(field('Вес, кг')).toHaveDisplayValue('61.5');
  await press('Повторить сохранение');
  expect(screen.getByText('Замер сохранён.')).toBeOnTheScreen();
  await press('＋ Добавить замер');
  type('Вес, кг', 'сто');
  await press('Сохранить замер');
  expect(screen.getByText('Проверьте числовые значения.')).toBeOnTheScreen();
  type('Вес, кг', '61');
  expect(screen.queryByText('Проверьте числовые значения.')).toBeNull();
  await press('Сохранить замер');
  const sent = service.requests(MEASURE).map(({ body }) => body as Record<string, unknown>);
  // Two requests and no more: the offline attempt never reached the service, and "сто" was stopped
  // in the form. The blank waist travels as null, not as zero.
  expect(sent).toEqual([
    expect.objectContaining({ base_revision: 0, values: expect.objectContaining({ weight_kg: 61.5 }) }),
    expect.objectContaining({
      base_revision: expect.any(Number),
      values: expect.objectContaining({ waist_cm: null }),
    }),
  ]);
  // The second measurement is based on the revision that the first one left, which proves that the
  // page was read again in between.
  expect(sent[1]?.base_revision).not.toBe(0);
  expect(screen.getByText(/^11\.03\.2026/)).toBeOnTheScreen();
});

test('a measurement that the service refuses for good can be put right, by what it knows now', async () => {
  await open();
  await press('Карта замеров и история ↗');
  await press('＋ Добавить замер');
  type('Талия, см', '70');
  // The same member on another phone.
  await service.call('ward', MEASURE, {
    request_id: '0b6f2c1e-6f0c-4f3a-9a64-3f9a0c0e7a11',
    measurement_day: '2026-03-11',
    base_revision: 0,
    values: { weight_kg: 60, waist_cm: null, neck_cm: null, hip_cm: null, chest_cm: null, biceps_cm: null },
  });
  await press('Сохранить замер');
  expect(screen.getByText(/Данные изменились/)).toBeOnTheScreen();
  // The refusal ends the command but keeps the typed waist; the second press makes a new command
  // from the data read since.
  expect(field('Талия, см')).toHaveDisplayValue('70');
  await press('Сохранить замер');
  expect(screen.getByText('Замер сохранён.')).toBeOnTheScreen();
  // The waist joins the day's weight, and doesn't replace it.
  expect(screen.getByText(/Вес, кг: 60 · Талия, см: 70/)).toBeOnTheScreen();
});

test('closing the panel ends what was typed, an unreadable command is told of once', async () => {
  // JSON that breaks off in the middle, put there before the page reads the disk.
  disk.entries.set('coaching.measurement.pending.usr_ward', '{"half":');
  await open();
  await press('Карта замеров и история ↗');
  expect(screen.getByText('Некорректный черновик замера.')).toBeOnTheScreen();
  await press('＋ Добавить замер');
  type('Вес, кг', '61,5');
  await press('Закрыть панель');
  await press('Карта замеров и история ↗');
  // Closing the panel cleared the message, and opening it again must not bring it back.
  expect(screen.queryByText('Некорректный черновик замера.')).toBeNull();
  expect(field('Вес, кг')).toHaveDisplayValue('');
  type('Вес, кг', '61,5');
  await press('Сохранить замер');
  expect(screen.getByText('Замер сохранён.')).toBeOnTheScreen();
});

test('a report keeps its photos while they are picked, and sends them once however often it is repeated', async () => {
  await openReport();
  await press(/^Фото спереди/);
  expect(screen.getByText(/Одно фото не отправится/)).toBeOnTheScreen();
  await press(/^Фото сбоку/);
  // Set before leaving, so that the read on return fails and the panel offers its retry in place
  // of the form.
  service.fault(READ, { status: 500 });
  await leaveAndReturn();
  // The first one is the page's own, which the panel covers.
  const [, inPanel] = screen.getAllByRole('button', { name: 'Обновить историю' });
  fireEvent.press(inPanel!);
  await pass();
  // The form was out of view while there was no data, and still has both photos and the figures.
  expect(screen.getAllByText('Выбрано · заменить')).toHaveLength(2);
  expect(field('Вес, кг')).toHaveDisplayValue('61,5');

  // A 503 settles nothing, so the command has to wait and be repeated.
  service.fault(REPORT, { status: 503 });
  await press('Сохранить недельный отчёт');
  expect(screen.queryByLabelText('Вес, кг')).toBeNull();
  await press('Повторить сохранение отчёта');
  expect(screen.getByText('Недельный отчёт сохранён.')).toBeOnTheScreen();
  expect(screen.getByText(/^Следующий отчёт: /)).toBeOnTheScreen();
  const [first, again] = service.requests(REPORT).map(({ body }) => body);
  // The same body, request id included, is what lets the service see a repeat and not a second
  // report.
  expect(again).toEqual(first);
  // No figures or images are in it: they went with the photo upload, and the report only refers to
  // that run.
  expect(again).toEqual({
    request_id: expect.any(String),
    photo_date: expect.any(String),
    photo_run_id: expect.any(String),
  });
  // The repeat didn't upload the photos again.
  expect(service.requests(ANALYSE)).toHaveLength(1);
});

test('a report needs every figure, and goes without a photo that is alone', async () => {
  await openReport();
  await press(/^Фото спереди/);
  // Zero is a number but no measurement, so it has to be refused just as a blank is.
  type('Шея, см', '0');
  await press('Сохранить недельный отчёт');
  expect(screen.getByText('Заполните все замеры положительными числами.')).toBeOnTheScreen();
  type('Шея, см', '32');
  await press('Сохранить недельный отчёт');
  expect(screen.getByText('Недельный отчёт сохранён.')).toBeOnTheScreen();
  // A single photo starts no upload, and the report goes with its figures alone.
  expect(service.requests(ANALYSE)).toEqual([]);
  expect(service.requests(REPORT).map(({ body }) => body)).toEqual([
    { request_id: expect.any(String), values: expect.objectContaining({ weight_kg: 61.5, neck_cm: 32 }) },
  ]);
});

test('a photo report survives the gallery and a lost answer, and is counted once', async () => {
  await open();
  await press('Фотоотчёт тренеру ↗');
  // Holds the request so that its answer can be lost, which leaves the page not knowing whether
  // the photo has arrived.
  const sending = service.hold(PHOTO);
  await press('Новый фотоотчёт · выбрать фото');
  sending.lose();
  await pass();
  await press('Повторить отправку того же фото');
  expect(screen.getByText('Фото отправлено. Отчёт можно дополнить позже.')).toBeOnTheScreen();
  // The photo was sent twice under one request id and is counted once.
  expect(screen.getByText('11.03.2026 · 1 фото')).toBeOnTheScreen();
  // No choice means that the member has left the gallery without a photo; nothing may be sent.
  gallery.choice = null;
  await press('Новый фотоотчёт · выбрать фото');
  // One character over the limit of 4,000,000, which is measured on the base64 text and not on the
  // image's bytes.
  gallery.choice = 'A'.repeat(4_000_001);
  await press('Новый фотоотчёт · выбрать фото');
  expect(screen.getByText('Выберите фотографию до 3 МБ.')).toBeOnTheScreen();
  // The lost attempt and its repeat; neither the empty choice nor the big photo added a request.
  expect(service.requests(PHOTO)).toHaveLength(2);
});

test('a trainer sees the progress and changes nothing, until the ward takes the access away', async () => {
  await open('trainer');
  expect(screen.queryByText('Ваши изменения')).toBeNull();
  await press('Фотоотчёты подопечного ↗');
  expect(screen.getAllByText(/· 2 фото/)).toHaveLength(2);
  expect(screen.queryByText(/Новый фотоотчёт|Дополнить/)).toBeNull();
  await press('Карта замеров и история ↗');
  expect(screen.queryByText('＋ Добавить замер')).toBeNull();
  await press('Закрыть панель');

  // A failing service is no refusal, so the panels stay beside the warning.
  service.fault(READ, { status: 500 });
  await press('Обновить историю');
  expect(screen.getByText(/Не удалось обновить прогресс/)).toBeOnTheScreen();
  expect(screen.getByText('Карта замеров и история ↗')).toBeOnTheScreen();
  // With no scopes left the next read is refused; the text is the same as before, but now the data
  // has to go as well.
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: [] });
  await press('Обновить историю');
  expect(screen.getByText(/Не удалось обновить прогресс/)).toBeOnTheScreen();
  expect(screen.queryByText('Карта замеров и история ↗')).toBeNull();
});
