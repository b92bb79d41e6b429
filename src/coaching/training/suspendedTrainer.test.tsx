import { Stack } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { CoachingActivity } from './CoachingActivity';
import { workoutsOf } from '@service/world/coaching/workouts';

test('a ward whose trainer was suspended has the workout of their own plan', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  const service = startService();
  setReducedMotion(true);
  setAppActive(true);
  await service.control('POST /__control/coaching/trainer', { status: 'suspended' });
  const { user_id: userId } = await signIn(service, 'ward');
  workoutsOf(service.member('ward')).clear();
  const Day = () => (
    <CoachingActivity userId={userId} day="2026-03-11" fallback={() => <Text>План дня</Text>} />
  );
  renderRouter({ _layout: () => <Stack />, index: Day }, { initialUrl: '/' });
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(screen.queryByText('На этот день тренировка не назначена.')).toBeNull();
  expect(screen.getByText('План дня')).toBeOnTheScreen();
});
