/*
 * Checks what `MemberStack` does with open screens when the signed-in member changes, and that
 * going back still leads where it should. Each test renders a small router with tabs, a plan stack
 * inside them and a supply stack over them, then navigates and signs in or out through `settle`.
 * Screens show only their `meal_title`, so a text tells which one is open.
 */
import { router, Stack, useLocalSearchParams } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { AppText } from './AppText';
import { MemberStack } from './MemberStack';

let service: TestService;

/**
 * Queries skip hidden screens by default; with this they also find one that is covered or in
 * another tab.
 */
const everywhere = { includeHiddenElements: true };
/**
 * Runs a step and then 100 ms of fake time inside `act`, so that timers and state updates are done
 * before the next check.
 */
const settle = (step: () => unknown) =>
  act(async () => {
    await step();
    await jest.advanceTimersByTimeAsync(100);
  });

function Editor() {
  return <AppText>{useLocalSearchParams().meal_title}</AppText>;
}

/**
 * Relies on `beforeEach` having signed a member in. Both stacks use `MemberStack`, but only the
 * plan names an anchor, its week.
 */
async function open(initialUrl = '/') {
  const app = renderRouter(
    {
      _layout: () => <Stack />,
      '(tabs)/_layout': () => <Tabs backBehavior="history" tabBar={() => null} />,
      '(tabs)/index': () => null,
      '(tabs)/profile': () => null,
      '(tabs)/plan/_layout': { default: MemberStack, unstable_settings: { anchor: 'index' } },
      '(tabs)/plan/index': () => <AppText>Неделя</AppText>,
      '(tabs)/plan/auto-plan': Editor,
      'supply/_layout': MemberStack,
      'supply/pickup-points': Editor,
    },
    { initialUrl },
  );
  await settle(() => {});
  return app;
}

/**
 * Leaves a meal open in the plan tab while the profile is in front. `withAnchor` puts the week
 * beneath the meal. The check at the end matters: without it, a later "is gone" could pass for a
 * meal that never opened.
 */
async function leaveDinnerOpen() {
  const app = await open();
  await settle(() => router.push('/plan/auto-plan?meal_title=Ужин', { withAnchor: true }));
  await settle(() => router.navigate('/profile'));
  expect(screen.getByText('Ужин', everywhere)).toBeTruthy();
  return app;
}

// Timers are faked before the service starts and the member signs in, so both run on the clock
// that `settle` advances.
beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service);
});

// The second case signs another member in directly, with no sign-out between.
test.each([
  ['signs out', signOut],
  ['is followed by another', () => signIn(service, 'ward')],
])('an open meal is gone when its member %s', async (_name, leave) => {
  const app = await leaveDinnerOpen();

  await settle(leave);
  expect(app.getPathname()).toBe('/profile');
  // The title is a route parameter, so it must leave the router's state too, not just the screen.
  expect(JSON.stringify(app.getRouterState())).not.toContain('Ужин');

  await settle(() => router.back());
  expect(app.getPathname()).toBe('/plan');
  expect(screen.getByText('Неделя')).toBeTruthy();
  expect(screen.queryByText('Ужин', everywhere)).toBeNull();
});

// The same sign-in as in `beforeEach`: a new session alone must not close anything.
test('an open meal stays when the same member signs in again', async () => {
  await leaveDinnerOpen();
  await settle(() => signIn(service));
  expect(screen.getByText('Ужин', everywhere)).toBeTruthy();
  await settle(() => router.back());
  expect(screen.getByText('Ужин')).toBeTruthy();
});

// Pushed without `withAnchor`, the meals have no week beneath. The first step back uncovers the
// earlier meal at the same path, the second returns to the profile.
test('a meal opened from another tab leads back there', async () => {
  const app = await open('/plan');
  await settle(() => router.navigate('/profile'));
  await settle(() => router.push('/plan/auto-plan?meal_title=Обед'));
  await settle(() => router.push('/plan/auto-plan?meal_title=Ужин'));
  await settle(() => router.back());
  expect(app.getPathname()).toBe('/plan/auto-plan');
  await settle(() => router.back());
  expect(app.getPathname()).toBe('/profile');

  // The plan tab must not be left empty or on an old meal.
  await settle(() => router.navigate('/plan'));
  expect(screen.getByText('Неделя')).toBeTruthy();
});

// Here the week was opened first, so it lies under the meal. The supply screen covers the tabs as
// a whole, and closing it must not count as a change of member.
test('a meal that only lay under another screen leads back to the week', async () => {
  const app = await open();
  await settle(() => router.navigate('/plan'));
  await settle(() => router.push('/plan/auto-plan?meal_title=Ужин'));
  await settle(() => router.push('/supply/pickup-points'));
  await settle(() => router.back());
  expect(app.getPathname()).toBe('/plan/auto-plan');
  await settle(() => router.back());
  expect(app.getPathname()).toBe('/plan');
});

// No push happens here, so the week beneath can come only from the `anchor` setting.
test('a link that starts the app keeps its meal, with the week beneath', async () => {
  await open('/plan/auto-plan?meal_title=Ужин');
  expect(screen.getByText('Ужин')).toBeTruthy();
  await settle(() => router.back());
  expect(screen.getByText('Неделя')).toBeTruthy();
});

test('what lies over the tabs closes when its member leaves', async () => {
  const app = await open();
  await settle(() => router.push('/supply/pickup-points?meal_title=Речная, 3'));
  await settle(signOut);
  expect(app.getPathname()).toBe('/');
  // Hidden screens are searched too, so the screen has to be removed, not just covered.
  expect(screen.queryByText('Речная, 3', everywhere)).toBeNull();
});
