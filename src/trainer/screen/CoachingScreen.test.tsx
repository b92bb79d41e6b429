/*
 * Runs the trainer section against an in-memory service with a fixed clock, and looks at what is
 * reachable on the page and which requests went out. The cases cover a trainer's standing, a
 * blocked section, a role in doubt, a pull on an open ward and the limits of a ward id. Service,
 * clock and app state are set up anew before each test, and what a test changes through the
 * control routes must come before it opens the screen.
 */
import { act, fireEvent, screen } from 'expo-router/testing-library';
import { RefreshControl } from 'react-native';
import { leaveAndReturn, openCard, pass, press } from '@/coaching/kit/card.fixture';
import { coachingModeStore } from '@/coaching/mode/coachingModeStore';
import { setAppActive } from '@/platform/appState.memory';
import { network } from '@/platform/http.memory';
import { startService, type TestService } from '@testing/startService';
import { CoachingPhotoReport } from './CoachingPhotoReport';
import { CoachingScreen } from './CoachingScreen';

const ROLE = 'GET /coaching';
const CHECKING = 'Проверяем доступ…';
const HIDDEN = { includeHiddenElements: true };

let service: TestService;

beforeEach(() => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  setAppActive(true);
});

/**
 * Mounts the whole screen, so the role goes through its real check before a test looks at it.
 */
const open = (who: string, personal = false) =>
  openCard(service, who, () => <CoachingScreen personal={personal} />);
const button = (name: string | RegExp) => screen.queryByRole('button', { name });

test.each([
  ['active', 'Вы тренер ▸', true],
  ['suspended', 'Стать тренером или подключиться к тренеру ▸', false],
  ['closed', 'Стать тренером или подключиться к тренеру ▸', false],
])('whose standing is "%s" sees what it lets them do', async (status, title, hasWards) => {
  // Set before opening, so that the first role the screen reads already has this standing.
  await service.control('POST /__control/coaching/trainer', { status });
  await open('trainer');
  expect(screen.getByText(title)).toBeOnTheScreen();
  expect(screen.queryByText('Подопечные') !== null).toBe(hasWards);
  expect(button('＋ Создать свой шаблон') !== null).toBe(hasWards);
  // Suspended and closed share a title; this invitation is what tells them apart.
  expect(screen.queryByText('Стать тренером может каждый') !== null).toBe(status === 'closed');
  expect(button(/^Доступ тренеру/)).toBeNull();
});

test('whoever is kept out of the programme still reaches their fund and requests', async () => {
  await service.control('POST /__control/coaching/section', { blocked: true });
  // The block is tested ahead of `personal`, so both ways of opening must end at the same page.
  for (const personal of [false, true]) {
    await open('trainer', personal);
    expect(screen.getByText(/^Доступ к тренерскому разделу ограничен/)).toBeOnTheScreen();
    expect(button('Личный паевой фонд')).toBeOnTheScreen();
    expect(screen.queryByText('Подопечные')).toBeNull();
    // The next round mounts a screen of its own, so this one goes first.
    screen.unmount();
  }
});

test('while the access is in doubt neither the page nor an open editor is shown, and both stay as they were', async () => {
  const title = () => screen.queryByLabelText('Название тренировки');
  await open('trainer');
  await press('＋ Создать свой шаблон');
  fireEvent.changeText(title()!, 'Жим');
  // The answer to the role check is held back, which stretches the moment of doubt until the
  // release below.
  const check = service.hold(ROLE);
  act(() => coachingModeStore.invalidate('usr_trainer'));
  await pass();
  expect(screen.getAllByText(CHECKING).length).toBeGreaterThan(0);
  // These queries skip hidden elements, so null means out of reach here, not unmounted. That the
  // typed text is back after the release shows the editor stayed mounted.
  expect([title(), screen.queryByText('Подопечные')]).toEqual([null, null]);
  check.release();
  await pass();
  expect(screen.queryByText(CHECKING)).toBeNull();
  expect(title()).toHaveDisplayValue('Жим');

  // Now the check fails instead of merely lasting, which brings a message and a button to try
  // again.
  network.online = false;
  await leaveAndReturn();
  // Its window would lie over the button.
  expect([title(), screen.queryByText('Новый шаблон', HIDDEN)]).toEqual([null, null]);
  network.online = true;
  await press('Повторить проверку');
  expect(title()).toHaveDisplayValue('Жим');
});

test('a pull on an open ward has everything about them read again', async () => {
  await open('trainer');
  await press('Открыть профиль: Вероника Лапина');
  await press('Прогресс', 'tab');
  // Counts the requests so far, so that the test compares growth and doesn't depend on how many
  // readings the opening took.
  const reads = () =>
    ['detail', 'feedback', 'progress'].map(
      (part) => service.requests(`GET /coaching/workspace/${part}`).length,
    );
  const [detail, feedback, progress] = reads() as [number, number, number];
  // The open ward is drawn after the roster, so the last RefreshControl in the tree is the ward's.
  fireEvent(screen.UNSAFE_getAllByType(RefreshControl).at(-1)!, 'refresh');
  await pass();
  // The day's food comes with the ward's card, which has a reading of its own.
  expect(reads()).toEqual([detail + 2, feedback + 1, progress + 1]);
});

// Both sides of the length limit, then an array and a missing id, which aren't strings.
test.each([
  ['w'.repeat(128), true],
  ['w'.repeat(129), false],
  [['ward', 'ward'], false],
  [undefined, false],
])('photo reports of ward %j', async (ward, isShown) => {
  await openCard(service, 'trainer', () => <CoachingPhotoReport ward={ward} />);
  expect(screen.queryByText('Не удалось определить подопечного.') === null).toBe(isShown);
  // The arrow and the button role tell the reports' own control from the page's heading of nearly
  // the same words.
  expect(button('Фотоотчёты подопечного ↗') !== null).toBe(isShown);
});
