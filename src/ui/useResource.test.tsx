/*
 * Checks that a page in view loads its resource, and loads again when another member signs in.
 */
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createResource } from '@/lib/resource';
import { AppText } from './AppText';
import { useResource } from './useResource';

test('a page in view loads, and loads anew for the next member', async () => {
  const service = startService();
  const first = await signIn(service);
  // The value is the id of the member it was loaded for, so the page's text tells whose data it
  // shows.
  const owner = createResource(async ({ userId }) => userId);
  function Page() {
    const { state } = useResource(owner);
    return <AppText>{state.kind === 'ready' ? state.value : state.kind}</AppText>;
  }
  renderRouter({ index: Page });
  await screen.findByText(first.user_id);

  // The page keeps the focus here, so `useResource` has to load through its `memberTurn`
  // subscription.
  await act(() => signIn(service, 'family'));
  await screen.findByText(service.member('family').userId);
});
