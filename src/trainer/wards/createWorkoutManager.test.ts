import type { LocalDay } from '@/lib/localDay';
import { reportConnectionBack } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createWorkoutManager } from './createWorkoutManager';

test('a connection that comes back while the trainer adds a workout does not take the tap away', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  const service = startService();
  await signIn(service, 'trainer');
  const workouts = createWorkoutManager('usr_ward', '2026-03-11' as LocalDay);
  const close = workouts.open();
  workouts.focus();
  workouts.showTab('training');
  await jest.advanceTimersByTimeAsync(1000);

  const answer = service.hold('GET /coaching/workouts');
  workouts.add();
  await answer.arrived;
  reportConnectionBack();
  answer.release();
  await jest.advanceTimersByTimeAsync(1000);
  expect(workouts.get()).toMatchObject({ isLoading: false, editor: { original: null } });
  close();
});
