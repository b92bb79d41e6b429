import { router } from 'expo-router';
import { Tabs } from 'expo-router/js-tabs';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { disk } from '@/platform/keyValueStore.memory';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { pass, press } from '../kit/card.fixture';
import { ActivePlanBoundary } from './ActivePlanBoundary';

test("a link to the member's own plan leaves what was open in the trainer's view as it was", async () => {
  jest.useFakeTimers({ now: Date.parse('2026-03-11T08:00:00Z') });
  setReducedMotion(true);
  await signIn(startService(), 'ward');
  const Plan = () => (
    <ActivePlanBoundary surface="plan" onRule={jest.fn()}>
      {null}
    </ActivePlanBoundary>
  );
  renderRouter(
    { _layout: () => <Tabs />, 'plan/_layout': Plan, 'plan/index': () => null, 'plan/strength': () => null },
    { initialUrl: '/plan' },
  );
  await pass();
  await press('Тренировки', 'tab');
  await press('Выбрать дату тренировки');

  act(() => router.navigate('/plan/strength'));
  await pass();
  expect(screen.queryByText('Выберите день')).toBeNull();
  expect(screen.queryByRole('tab', { name: 'Тренировки' })).toBeNull();

  await press('К режиму тренера');
  expect(screen.getByText('Выберите день')).toBeVisible();
  expect(screen.getByRole('tab', { name: 'Тренировки' })).toBeSelected();
});

test('a damaged session leads to a new sign-in', async () => {
  jest.useFakeTimers();
  await signIn(startService());
  disk.entries.set('velmo.auth.session', '{oops');
  const app = renderRouter({
    index: () => (
      <ActivePlanBoundary surface="today" onRule={jest.fn()}>
        {null}
      </ActivePlanBoundary>
    ),
    profile: () => null,
  });
  await pass();
  await press('Открыть профиль и войти');
  expect(app.getPathname()).toBe('/profile');
});
