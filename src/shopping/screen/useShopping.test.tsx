import { router, Tabs } from 'expo-router';
import { act, renderRouter } from 'expo-router/testing-library';
import { DAY_MS, SECOND_MS } from '@/lib/clock';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { useShopping } from './useShopping';

test('a list that is left open is asked for again after a change of the plan and on the next day, not on each return', async () => {
  const service = startService();
  await signIn(service);
  const requests = async () => {
    await act(() => jest.advanceTimersByTimeAsync(SECOND_MS));
    return service.requests('GET /nutrition/shopping-list/week').length;
  };
  function Page() {
    useShopping({});
    return null;
  }
  renderRouter({ _layout: () => <Tabs />, index: Page, profile: () => null });
  expect(await requests()).toBe(1);

  act(() => router.navigate('/profile'));
  act(() => router.navigate('/'));
  act(() => [false, true].forEach(setAppActive));
  expect(await requests()).toBe(1);

  act(() => router.navigate('/profile'));
  await act(() => notePlanChanged({ userId: 'usr_solo' }));
  act(() => router.navigate('/'));
  expect(await requests()).toBe(2);

  jest.setSystemTime(Date.now() + DAY_MS);
  act(() => [false, true].forEach(setAppActive));
  expect(await requests()).toBe(3);
});
