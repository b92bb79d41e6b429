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

test('workouts that were loading when the trainer left the app are there on their return', async () => {
  const answer = service.hold(WORKOUTS);
  workouts.showTab('training');
  await answer.arrived;
  setAppActive(false);
  setAppActive(true);
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isVisible: true, page: expect.anything() });
});

test('a page pulled down right after the return shows the workouts', async () => {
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

test('a trainer who may not plan for a ward is told so', async () => {
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes: ['training.read'] });
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  workouts.add();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ editor: null, message: 'Нет разрешения назначать тренировки.' });
});

test('an editor that is opened again goes by what the ward has allowed meanwhile', async () => {
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);
  const before = workouts.get().page!;
  workouts.edit(before.items[0]!);
  const scopes = ['training.read', 'training.assign'];
  await service.control('POST /__control/coaching/consent', { ward: 'ward', scopes });
  workouts.closeEditor();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get().page?.context.consent_revision).toBeGreaterThan(before.context.consent_revision!);
});
