import { router, Tabs } from 'expo-router';
import { act, renderRouter, waitFor } from 'expo-router/testing-library';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { setAppActive } from '@/platform/appState.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { useShopping } from './useShopping';

test('a list is asked for again if the plan has changed while it waited in its tab, and on a return to the app', async () => {
  const service = startService();
  await signIn(service);
  const listRequests = () => service.requests('GET /nutrition/shopping-list/week').length;
  function Page() {
    useShopping({});
    return null;
  }
  renderRouter({ _layout: () => <Tabs />, index: Page, profile: () => null });
  await waitFor(() => expect(listRequests()).toBe(1));

  act(() => router.navigate('/profile'));
  await act(() => notePlanChanged({ userId: 'usr_solo' }));
  act(() => router.navigate('/'));
  await waitFor(() => expect(listRequests()).toBe(2));

  act(() => [false, true].forEach(setAppActive));
  await waitFor(() => expect(listRequests()).toBe(3));
});
