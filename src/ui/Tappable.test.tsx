/*
 * Checks, in a real stack of two routes, that a double tap pushes a single screen.
 */
import { router, Stack } from 'expo-router';
import { act, fireEvent, renderRouter, screen } from 'expo-router/testing-library';
import { Tappable } from './Tappable';

test('the second of two quick taps, which still reaches the screen beneath, opens nothing twice', () => {
  const Today = () => <Tappable onPress={() => router.push('/nutrition-day')} />;
  const app = renderRouter({ _layout: () => <Stack />, index: Today, 'nutrition-day': () => null });
  const day = screen.getByRole('button');
  fireEvent.press(day);
  fireEvent.press(day);
  expect(app.getPathname()).toBe('/nutrition-day');

  // The path alone would look the same with two copies on the stack; one step back reaches the
  // start only if one was pushed.
  act(() => router.back());
  expect(app.getPathname()).toBe('/');
});
