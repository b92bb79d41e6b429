/*
 * Tests which plan screens survive a change of member, and how links into the plan tab build their
 * stack. Each test signs a member in against a fresh test service, then mounts the real plan
 * layout and day screen among stub routes. Navigation and sign-in steps run through one helper
 * that moves fake time on, so that redirects and effects have finished before anything is checked.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { AppText } from '@/ui/AppText';
import { signIn, signOut } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { PlanDayScreen } from './PlanDayScreen';
import { PlanLayout } from './PlanLayout';

let service: TestService;

const everywhere = { includeHiddenElements: true };
const settle = (step: () => unknown) =>
  act(async () => {
    await step();
    await jest.advanceTimersByTimeAsync(100);
  });

/**
 * Showing the route parameter as text lets a test see both that the screen is mounted and which
 * meal it holds.
 */
function Editor() {
  return <AppText>{useLocalSearchParams().meal_title}</AppText>;
}

async function open(initialUrl = '/') {
  const app = renderRouter(
    {
      '(tabs)/_layout': () => <Tabs backBehavior="history" tabBar={() => null} />,
      '(tabs)/index': () => null,
      '(tabs)/profile': () => null,
      '(tabs)/plan/_layout': { default: PlanLayout, unstable_settings: { anchor: 'index' } },
      '(tabs)/plan/index': () => <AppText>Неделя</AppText>,
      '(tabs)/plan/auto-plan': Editor,
      '(tabs)/plan/day/[day]': PlanDayScreen,
    },
    { initialUrl },
  );
  await settle(() => {});
  return app;
}

/**
 * With `withAnchor` the week lies beneath the editor; going to the profile then leaves the editor
 * mounted but out of sight in the plan tab.
 */
async function leaveDinnerOpen() {
  const app = await open();
  await settle(() => router.push('/plan/auto-plan?meal_title=Ужин', { withAnchor: true }));
  await settle(() => router.navigate('/profile'));
  // Proves the starting point: if the meal were already gone here, later checks for its absence
  // would pass for nothing.
  expect(screen.getByText('Ужин', everywhere)).toBeTruthy();
  return app;
}

beforeEach(async () => {
  jest.useFakeTimers();
  service = startService();
  await signIn(service);
});

test.each([
  ['signs out', signOut],
  ['is followed by another', () => signIn(service, 'ward')],
])('an open meal is gone when its member %s', async (_name, leave) => {
  const app = await leaveDinnerOpen();

  await settle(leave);
  expect(app.getPathname()).toBe('/profile');
  // The meal could linger as a route parameter with nothing drawn, so the navigation state is
  // searched too.
  expect(JSON.stringify(app.getRouterState())).not.toContain('Ужин');

  // Going back returns to the plan tab through the tab history, where the week must now be on top.
  await settle(() => router.back());
  expect(app.getPathname()).toBe('/plan');
  expect(screen.getByText('Неделя')).toBeTruthy();
  expect(screen.queryByText('Ужин', everywhere)).toBeNull();
});

test('an open meal stays when the same member signs in again', async () => {
  await leaveDinnerOpen();
  // No sign-out comes first; the same member simply signs in a second time.
  await settle(() => signIn(service));
  expect(screen.getByText('Ужин', everywhere)).toBeTruthy();
  await settle(() => router.back());
  expect(screen.getByText('Ужин')).toBeTruthy();
});

test('a link that starts the app keeps its meal, with the week beneath', async () => {
  // The anchor setting places the week under a screen that the first URL opens directly, which
  // gives the back step somewhere to go.
  await open('/plan/auto-plan?meal_title=Ужин');
  expect(screen.getByText('Ужин')).toBeTruthy();
  await settle(() => router.back());
  expect(screen.getByText('Неделя')).toBeTruthy();
});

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
