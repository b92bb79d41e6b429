import { act, fireEvent, renderRouter, screen, waitFor } from 'expo-router/testing-library';
import { keyValueStore } from '@/platform/keyValueStore';
import { ProgressIntro } from './ProgressIntro';

test('the tab explains itself on the first visit only', async () => {
  const intro = () => screen.queryByRole('button', { name: 'Продолжить' });
  const visit = async () => {
    renderRouter({ index: ProgressIntro });
    // Another turn at the disk comes after the one that the introduction has asked for.
    await act(() => keyValueStore.keys());
  };
  await visit();
  fireEvent.press(intro()!);
  await waitFor(() => expect(intro()).toBeNull());

  screen.unmount();
  await visit();
  expect(intro()).toBeNull();
});
