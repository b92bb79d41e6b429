/*
 * Checks that an outdated link to a single plan day lands on the plan tab's index screen. A small
 * route tree mounts the real redirecting screen inside the tab's stack, and each case reaches it
 * either as the first URL or by a push from another tab.
 */
import { router } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { AppText } from '@/ui/AppText';
import { MemberStack } from '@/ui/MemberStack';
import { PlanDayScreen } from './PlanDayScreen';

/**
 * A screen lower in the stack counts as hidden, so a duplicate plan screen would go unnoticed
 * without this option.
 */
const everywhere = { includeHiddenElements: true };
const settle = (step: () => unknown) =>
  act(async () => {
    await step();
    await jest.advanceTimersByTimeAsync(100);
  });

async function open(initialUrl: string) {
  // Fake timers have to be in place before the render, since each step moves the clock by hand.
  jest.useFakeTimers();
  const app = renderRouter(
    {
      '(tabs)/_layout': () => <Tabs backBehavior="history" tabBar={() => null} />,
      '(tabs)/index': () => null,
      '(tabs)/plan/_layout': { default: MemberStack, unstable_settings: { anchor: 'index' } },
      '(tabs)/plan/index': () => <AppText>Неделя</AppText>,
      '(tabs)/plan/day/[day]': PlanDayScreen,
    },
    { initialUrl },
  );
  await settle(() => {});
  return app;
}

test.each([
  ['starts the app', '/plan/day/3?section=food'],
  ['is followed from another tab', '/'],
])('an old link to a day that %s ends on one plan tab and leaves no trace', async (_name, initialUrl) => {
  const app = await open(initialUrl);
  if (initialUrl === '/') await settle(() => router.push('/plan/day/3?section=food'));

  expect(app.getPathname()).toBe('/plan');
  expect(screen.getAllByText('Неделя', everywhere)).toHaveLength(1);
  expect(screen.queryByText('Открываю новый экран плана…', everywhere)).toBeNull();
});
