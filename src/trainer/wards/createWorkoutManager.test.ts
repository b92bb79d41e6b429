import type { LocalDay } from '@/lib/localDay';
import { setAppActive } from '@/platform/appState.memory';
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

test('looks away while the workouts load', async () => {
  const answer = service.hold(WORKOUTS);
  workouts.showTab('training');
  await answer.arrived;
  setAppActive(false);
  setAppActive(true);
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isVisible: true, page: expect.anything() });
});

test('a pull overtakes the check on the return', async () => {
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  const check = service.hold(WORKOUTS);
  setAppActive(false);
  setAppActive(true);
  await check.arrived;
  workouts.refresh();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isVisible: true });
});

test('who may not plan is told', async () => {
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['training.read'] });
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  workouts.add();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ editor: null, message: 'Нет разрешения назначать тренировки.' });
});
