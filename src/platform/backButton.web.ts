import type { BackButton, BackListener } from './backButton.types';

let newestFirst: readonly BackListener[] = [];

function onKeyDown({ key, repeat }: KeyboardEvent) {
  if (key === 'Escape' && !repeat) newestFirst.some((listener) => listener());
}

export const backButton = {
  listen(listener: BackListener) {
    // Captured, since text fields keep their key presses from bubbling up. Adding it again does nothing.
    document.addEventListener('keydown', onKeyDown, { capture: true });
    newestFirst = [listener, ...newestFirst];
    return () => void (newestFirst = newestFirst.filter((other) => other !== listener));
  },
} satisfies BackButton;
