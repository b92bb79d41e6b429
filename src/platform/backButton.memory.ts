/*
 * Keeps the back listeners newest first; a press stops at the first one that answers true.
 */
import type { BackButton, BackListener } from './backButton.types';

let newestFirst: readonly BackListener[] = [];

/** Whether anybody dealt with the press. */
export const pressBack = () => newestFirst.some((listener) => listener());

export const backButton = {
  listen(listener: BackListener) {
    newestFirst = [listener, ...newestFirst];
    return () => void (newestFirst = newestFirst.filter((other) => other !== listener));
  },
} satisfies BackButton;
