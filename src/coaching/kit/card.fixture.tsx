/*
 * Drives a card in router tests: opens it for a signed-in member, presses its controls and takes
 * the app out of sight and back. Each step ends by advancing the clock, so delayed work can finish
 * before the next check.
 */
import { Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import type { ReactElement } from 'react';
import { setAppActive } from '@/platform/appState.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn } from '@testing/signIn';
import type { TestService } from '@testing/startService';

/**
 * Works only under Jest's fake timers. The async form lets promise callbacks run between timers,
 * and act applies the state updates they cause.
 */
export const pass = (durationMs = 2000) => act(() => jest.advanceTimersByTimeAsync(durationMs));

/** Signs the member in and opens a screen that holds nothing but the card. */
export async function openCard(service: TestService, who: string, card: (userId: string) => ReactElement) {
  setReducedMotion(true);
  // Signing in comes before rendering, because the card is built from the user id it returns.
  const { user_id: userId } = await signIn(service, who);
  renderRouter(
    { _layout: () => <Stack />, index: () => card(userId), '[...elsewhere]': () => null },
    { initialUrl: '/' },
  );
  await pass();
}

export async function press(name: string | RegExp, role = 'button') {
  fireEvent.press(screen.getByRole(role, { name }));
  await pass();
}

/** Another app is in front for a moment. */
export async function leaveAndReturn() {
  act(() => setAppActive(false));
  await pass();
  act(() => setAppActive(true));
  await pass();
}
