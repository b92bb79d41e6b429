import { fireEvent, screen } from 'expo-router/testing-library';
import { RefreshControl } from 'react-native';
import { startService, type TestService } from '@testing/startService';
import { leaveAndReturn, openCard, pass, press } from '../kit/card.fixture';
import { CoachedTodayScreen } from './CoachedTodayScreen';

const HOUR_MS = 60 * 60 * 1000;

let service: TestService;

beforeEach(async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T21:00:00Z') });
  service = startService();
  await openCard(service, 'ward', (owner) => <CoachedTodayScreen owner={owner} />);
});

test("one pull renews the food, the workouts and the trainer's word", async () => {
  await service.control('POST /__control/coaching/workout', { ward: 'ward', title: 'Растяжка' });
  const feedback = service.requests('GET /coaching/workspace/feedback').length;
  fireEvent(screen.UNSAFE_getByType(RefreshControl), 'refresh');
  await pass();
  expect(screen.getByText('Растяжка')).toBeOnTheScreen();
  expect(service.requests('GET /coaching/workspace/feedback')).toHaveLength(feedback + 1);
});

test('a workout under way at midnight stays until the morning, and an untouched one makes way', async () => {
  await press('Подход 1 выполнен', 'checkbox');
  await pass(4 * HOUR_MS);
  await leaveAndReturn();
  expect(screen.getByRole('checkbox', { checked: true })).toBeOnTheScreen();
  await pass(5 * HOUR_MS);
  await leaveAndReturn();
  expect(screen.getByText('12.03.2026 · С тренером')).toBeOnTheScreen();
  await pass(24 * HOUR_MS);
  expect(screen.getByText('13.03.2026 · С тренером')).toBeOnTheScreen();
});
