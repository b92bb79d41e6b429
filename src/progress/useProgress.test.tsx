/*
 * Runs the progress tab against a test service with a router and fake timers, to see when it
 * loads, how it recovers from a failure and what a change of member resets. Tab joins the hook to
 * the real page, and each test drives it by touch, by navigation or by the app's state. Counting
 * the requests for the series shows whether a return caused a new load.
 */
import { router, Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { ProgressPage } from './panels/ProgressPage';
import { useProgress } from './useProgress';

const SERIES = 'GET /progress/usr_solo/series';

let service: TestService;

/**
 * Moves the fake clock inside act, so that pending replies and the renders they cause are finished
 * before the next check.
 */
const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

/**
 * The badge carries the state's day, which lets a test read from the screen which day the tab
 * believes it is.
 */
function Tab() {
  const { progress, state } = useProgress();
  return (
    <ProgressPage
      state={state}
      onRefresh={progress.refreshProgress}
      onRetry={() => progress.requestProgressLoad()}
      onPickWeek={(selectedWeekKey) => progress.edit({ selectedWeekKey })}
      setDetailMode={(detailMode) => progress.edit({ detailMode })}
      reportBadge={state.todayYmd}
      reportStatus=""
    >
      {null}
    </ProgressPage>
  );
}

async function returnToApp() {
  act(() => setAppActive(false));
  act(() => setAppActive(true));
  await pass();
}

beforeEach(async () => {
  // Ten minutes before midnight at UTC+1, so a short step of the clock reaches the next day.
  jest.useFakeTimers({ now: new Date('2026-03-11T23:50:00+01:00') });
  service = startService();
  await signIn(service);
});

test('the tab fills itself, and knows the new day when the member returns to the app after midnight', async () => {
  renderRouter({ _layout: () => <Stack />, index: Tab, profile: () => null });
  await pass();
  expect(screen.getByText('82.0 кг')).toBeVisible();

  // A return on the same day loads nothing new; only after midnight does the count go from 1 to 2.
  await returnToApp();
  expect(service.requests(SERIES)).toHaveLength(1);
  jest.setSystemTime(new Date('2026-03-12T00:10:00+01:00'));
  await returnToApp();
  expect(service.requests(SERIES)).toHaveLength(2);
  expect(screen.getByText(/2026-03-12/)).toBeVisible();

  // With the profile on top the tab has lost its focus, so even a return on yet another day must
  // not load.
  act(() => router.push('/profile'));
  jest.setSystemTime(new Date('2026-03-13T00:01:00+01:00'));
  await returnToApp();
  expect(service.requests(SERIES)).toHaveLength(2);
});

test('a first load that fails is tried again at a touch', async () => {
  // Enough failures to cover repeated attempts within the first load; clearFaults drops any that
  // are left before the touch.
  service.fault(SERIES, { status: 500, times: 10 });
  renderRouter({ _layout: () => <Stack />, index: Tab });
  await pass();
  expect(screen.getByText('series HTTP 500')).toBeVisible();
  service.clearFaults();
  fireEvent.press(screen.getByRole('button', { name: 'Повторить' }));
  await pass();
  expect(screen.getByText('82.0 кг')).toBeVisible();
});

test('the next member finds the panels closed', async () => {
  renderRouter({ _layout: () => <Stack />, index: Tab });
  await pass();
  fireEvent.press(screen.getByText('82.0 кг'));
  expect(screen.getByText('Замеры и динамика')).toBeOnTheScreen();
  // The tab stays mounted while the other member signs in, so the opened panel has to be closed by
  // the change itself.
  await act(() => signIn(service, 'family2'));
  await pass();
  expect(screen.getByText('Изменения тела')).toBeVisible();
  expect(screen.queryByText('Замеры и динамика')).toBeNull();
});
