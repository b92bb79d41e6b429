/*
 * Tests lazyScreen with a loader that fails once: the header must stand from the first drawing,
 * and the screen must open after a retry.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { lazyScreen } from './lazyScreen';

test('a screen whose code could not be fetched keeps its way back, and opens at the second try', async () => {
  const notes = { NotesScreen: ({ tag }: { tag: string }) => <Text>{tag}</Text> };
  // Only the first call rejects. The retry gets the real module, so the test passes only if the
  // retry calls the loader again.
  const load = jest.fn(async () => notes).mockRejectedValueOnce(new Error('offline'));
  const NotesScreen = lazyScreen(load, 'NotesScreen', { title: 'Заметки', back: '/plan' });

  render(<NotesScreen tag="Покупки" />);
  expect(screen.getByText('Заметки')).toBeVisible();
  expect(screen.getByText('Открываю…')).toBeVisible();

  const retry = await screen.findByRole('button', { name: 'Повторить' });
  expect(screen.getByRole('button', { name: 'Назад' })).toBeVisible();
  fireEvent.press(retry);
  expect(await screen.findByText('Покупки')).toBeVisible();
});
