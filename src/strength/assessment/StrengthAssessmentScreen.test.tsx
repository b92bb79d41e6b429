/*
 * Carries one planned level check over a change of day on fake timers: the goal is saved through
 * the setup store, then the screen is opened and the clock and app state are moved by hand.
 */
import { Stack } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createSetup } from '../setup/createSetup';
import { StrengthAssessmentScreen } from './StrengthAssessmentScreen';

/**
 * The asynchronous advance lets promise callbacks run between timers, so a load can finish before
 * the next expectation.
 */
const pass = () => act(() => jest.advanceTimersByTimeAsync(2000));

test('a check set for tomorrow can be done when the phone is unlocked the next day', async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-09T08:00:00Z') });
  const service = startService();
  setAppActive(true);
  await signIn(service);
  const setup = createSetup(() => {});
  await setup.load();
  setup.chooseExercise('pullup');
  setup.edit({ goalReps: '12' });
  await setup.save();

  renderRouter(
    { _layout: () => <Stack />, 'strength-assessment': StrengthAssessmentScreen },
    { initialUrl: '/strength-assessment' },
  );
  await pass();
  expect(screen.getByRole('button', { name: 'Провести сегодня' })).toBeOnTheScreen();

  act(() => setAppActive(false));
  // Moves the date without firing timers, while the app counts as inactive.
  jest.setSystemTime(Date.parse('2026-03-10T08:00:00Z'));
  act(() => setAppActive(true));
  await pass();
  expect(screen.getByText('Можно провести сегодня')).toBeOnTheScreen();
});
