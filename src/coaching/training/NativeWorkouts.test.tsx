import { screen } from 'expo-router/testing-library';
import { startService } from '@testing/startService';
import { openCard, pass, press } from '../kit/card.fixture';
import { NativeWorkouts } from './NativeWorkouts';

const DAY_MS = 24 * 60 * 60 * 1000;

test('a regime left open overnight shows the new day, unless another one was chosen', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  await openCard(startService(), 'ward', (userId) => <NativeWorkouts self wardId={userId} />);
  await pass(DAY_MS);
  expect(screen.getByText('Питание · 12.03.2026')).toBeOnTheScreen();

  await press('Выбрать дату тренировки');
  await press('10.03.2026', 'radio');
  await pass(DAY_MS);
  expect(screen.getByText('Питание · 10.03.2026')).toBeOnTheScreen();
});
