import { phonePart } from './memoryPhone';
import type { ReducedMotion } from './reducedMotion.types';
import { createSignal } from './signal';

const setting = phonePart('reducedMotion', () => ({ reduced: false }));
const changes = createSignal();

export function setReducedMotion(reduced: boolean) {
  setting.reduced = reduced;
  changes.emit();
}

export const reducedMotion = {
  get: () => setting.reduced,
  subscribe: changes.listen,
} satisfies ReducedMotion;
