/*
 * Lets a test set the reduced-motion wish, which outlasts a restart, and tells the current run's
 * subscribers.
 */
import { phonePart } from './memoryPhone';
import type { ReducedMotion } from './reducedMotion.types';
import { createSignal } from './signal';

const setting = phonePart('reducedMotion', () => ({ reduced: false as boolean | undefined }));
const changes = createSignal();

/** Undefined: the system has not answered yet. */
export function setReducedMotion(reduced: boolean | undefined) {
  // Set before the signal, because subscribers read the new value with `get`.
  setting.reduced = reduced;
  changes.emit();
}

export const reducedMotion = {
  get: () => setting.reduced ?? false,
  isKnown: () => setting.reduced !== undefined,
  subscribe: changes.listen,
} satisfies ReducedMotion;
