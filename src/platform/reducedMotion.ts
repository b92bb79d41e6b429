import { AccessibilityInfo } from 'react-native';
import type { ReducedMotion } from './reducedMotion.types';
import { createSignal } from './signal';

const changes = createSignal();
let reduced: boolean | undefined;
let watching = false;

function update(next: boolean) {
  reduced = next;
  changes.emit();
}

/** The system answers only asynchronously, so the setting reads as off for a moment after its first use. */
function watch() {
  if (watching) return;
  watching = true;
  AccessibilityInfo.addEventListener('reduceMotionChanged', update);
  AccessibilityInfo.isReduceMotionEnabled().then(update, () => {});
}

export const reducedMotion = {
  get() {
    watch();
    return reduced ?? false;
  },
  isKnown: () => reduced !== undefined,
  subscribe(listener: () => void) {
    watch();
    return changes.listen(listener);
  },
} satisfies ReducedMotion;
