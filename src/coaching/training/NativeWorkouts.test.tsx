import { fireEvent, screen } from 'expo-router/testing-library';
import { startService } from '@testing/startService';
import { leaveAndReturn, openCard, pass, press } from '../kit/card.fixture';
import { NativeWorkouts } from './NativeWorkouts';

const DAY_MS = 24 * 60 * 60 * 1000;

test('a regime keeps its day past midnight with what is typed, and shows the new one on the return', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  await openCard(startService(), 'ward', (userId) => <NativeWorkouts self wardId={userId} />);
  const query = () => screen.getByLabelText('Найти еду');
  fireEvent.changeText(query(), 'гречка');
  await pass(DAY_MS);
  expect(query()).toHaveDisplayValue('гречка');
  await leaveAndReturn();
  expect(screen.getByText('Питание · 12.03.2026')).toBeOnTheScreen();

  await press('Выбрать дату тренировки');
  await press('10.03.2026', 'radio');
  await pass(DAY_MS);
  await leaveAndReturn();
  expect(screen.getByText('Питание · 10.03.2026')).toBeOnTheScreen();
});
