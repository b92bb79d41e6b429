/*
 * Draws the same text component on the page, under `IsHidden` and in a sheet, and reads from its
 * words whether `useMayMove` lets each one move.
 */
import { renderRouter, screen } from 'expo-router/testing-library';
import { setReducedMotion } from '@/platform/reducedMotion.memory';
import { AppText } from './AppText';
import { Sheet } from './Sheet';
import { IsHidden, useMayMove } from './useMayMove';

const Mover = ({ name }: { name: string }) => (
  <AppText>{`${name} ${useMayMove() ? 'moves' : 'rests'}`}</AppText>
);

test.each([
  [false, ['page moves', 'hidden rests']],
  [true, ['page rests', 'hidden rests', 'sheet moves']],
])('endless motion runs only where it is in sight (a sheet is open: %s)', (open, expected) => {
  // `useMayMove` wants the setting both known and off; otherwise every mover would rest.
  setReducedMotion(false);
  renderRouter({
    index: () => (
      <>
        <Mover name="page" />
        <IsHidden value={true}>
          <Mover name="hidden" />
        </IsHidden>
        <Sheet open={open} title="Лист" onClose={() => {}}>
          <Mover name="sheet" />
        </Sheet>
      </>
    ),
  });
  // The page's texts are expected even while the sheet is open, so the query must not skip hidden
  // elements.
  const seen = screen.getAllByText(/ (moves|rests)$/, { includeHiddenElements: true });
  expect(seen.map(({ props }) => String(props.children))).toEqual(expected);
});
