/*
 * Renders a small tree of routes with the app's own error boundaries and makes one part throw, to
 * see what goes on working and whether a retry helps. The tests and the tree share `broken`:
 * `openMeal` sets it, renders and waits for the error text, and the retry test clears it before
 * pressing.
 */
import { Stack } from 'expo-router';
import { fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import type { ReactNode } from 'react';
import { ErrorBoundary, unstable_settings } from '@/app/_layout';
import { ErrorBoundary as TabsBoundary } from '@/app/(tabs)/_layout';
import * as planLayout from '@/app/(tabs)/plan/_layout';
import { AppText } from '@/ui/AppText';
import { TabLayout } from '@/shell/tabs/TabLayout';
import { setHasSeenWelcome } from '@/shell/welcomeFlag';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';

/**
 * Read at each render, so setting it to null mends the part the next time it is rendered.
 */
let broken: string | null;

function Fragile({ name, children }: { name: string; children: ReactNode }) {
  if (broken === name) throw new Error(`${name} is broken`);
  return children;
}

async function openMeal(brokenPart: string) {
  broken = brokenPart;
  // React reports errors that a boundary catches here too, and these are expected.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  await setHasSeenWelcome(true);
  await signIn(startService(), 'solo');
  renderRouter(
    {
      _layout: {
        ErrorBoundary,
        unstable_settings,
        default: () => (
          <Fragile name="root">
            <Stack />
          </Fragile>
        ),
      },
      '(tabs)/_layout': {
        ErrorBoundary: TabsBoundary,
        default: () => (
          <Fragile name="tabs">
            <TabLayout />
          </Fragile>
        ),
      },
      '(tabs)/index': () => <AppText>Мой день</AppText>,
      '(tabs)/plan/_layout': planLayout,
      '(tabs)/plan/index': () => <AppText>Моя неделя</AppText>,
      '(tabs)/plan/meal': () => (
        <Fragile name="screen">
          <AppText>Мой обед</AppText>
        </Fragile>
      ),
    },
    { initialUrl: '/plan/meal' },
  );
  await screen.findByText('Что-то пошло не так');
}

test('a screen that throws leaves the tabs working, and is gone once the member has moved on', async () => {
  await openMeal('screen');
  expect(screen.getByText('План')).toBeVisible();

  fireEvent.press(screen.getByText('На главную'));
  await screen.findByText('Мой день');
  // Shows that the failed meal is not kept: the tab now opens on the week.
  fireEvent.press(screen.getByText('План'));
  await screen.findByText('Моя неделя');
});

test.each(['screen', 'tabs', 'root'])('a failure of the %s can be tried again', async (part) => {
  await openMeal(part);
  // Has to come before the press, or the retry would throw again.
  broken = null;
  fireEvent.press(screen.getByText('Повторить'));
  // Either text will do, as the test leaves open whether a retry ends on the meal or on the first
  // tab.
  await screen.findByText(/^Мой (обед|день)$/);
});
