/*
 * Takes a dish through the rendered screen, from the button on the meal's card to the changed
 * plan. The service is started, the member signed in and the offer placed before the router
 * renders, so the first load already includes the dish. Each press is followed by a stretch of
 * fake time in which requests and rendering finish.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { answerAlert } from '@testing/alerts';
import { offerPatch } from '@testing/planOffers';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { DayPanelsScreen } from '../DayPanelsScreen';

const pass = (durationMs = 3000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

async function press(name: string) {
  fireEvent.press(screen.getByRole('button', { name }));
  await pass();
}

test('a dish is asked for on the card of its meal and built into the plan from there', async () => {
  // Timers must be faked before anything starts, because pass can only move fake ones.
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setReducedMotion(true);
  const service = startService();
  await signIn(service, 'solo');
  await offerPatch(service, { kind: 'dish', slots: ['breakfast'], from_grams: 80, to_grams: 55 });
  renderRouter({ _layout: () => <Stack />, index: DayPanelsScreen }, { initialUrl: '/' });
  await pass(10_000);

  await press('Собрать блюдо');
  expect(screen.getByRole('button', { name: 'Скрыть совет' })).toBeOnTheScreen();
  expect(screen.getByText(/^80 г/)).toBeOnTheScreen();
  await press('Применить блюдо в план');
  act(() => answerAlert('Применить'));
  await pass();

  // The shown amount going from 80 g to 55 g proves that the plan itself changed, not just the
  // advice.
  expect(screen.getByText(/^55 г/)).toBeOnTheScreen();
  expect(screen.queryByRole('button', { name: 'Скрыть совет' })).toBeNull();
});
