import type { LocalDay } from '@/lib/localDay';
import { reportConnectionBack, setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { createWorkoutManager } from './createWorkoutManager';

const WORKOUTS = 'GET /coaching/workouts';

let service: TestService;
let workouts: ReturnType<typeof createWorkoutManager>;
let close: () => void;

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  service = startService();
  await signIn(service, 'trainer');
  workouts = createWorkoutManager('usr_ward', '2026-03-11' as LocalDay);
  close = workouts.open();
  workouts.focus();
});
afterEach(() => close());

test('a connection that comes back while the trainer adds a workout does not take the tap away', async () => {
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  const answer = service.hold(WORKOUTS);
  workouts.add();
  await answer.arrived;
  reportConnectionBack();
  answer.release();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isLoading: false, editor: { original: null } });
});

test('a trainer who looks away while the workouts load finds them on their return', async () => {
  const answer = service.hold(WORKOUTS);
  workouts.showTab('training');
  await answer.arrived;
  setAppActive(false);
  setAppActive(true);
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isVisible: true, page: expect.anything() });
});

test.each([
  ['a pull', () => workouts.refresh()],
  [
    'another day',
    () => {
      workouts.showTab('nutrition');
      workouts.showDay('2026-03-12' as LocalDay);
    },
  ],
])('%s overtakes the check on the return, and the ward’s day comes into sight', async (_, overtake) => {
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  const check = service.hold(WORKOUTS);
  setAppActive(false);
  setAppActive(true);
  await check.arrived;
  overtake();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isVisible: true });
});
