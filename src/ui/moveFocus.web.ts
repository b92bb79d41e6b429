/*
 * Focuses an HTML element without scrolling to it; null is ignored.
 */
import type * as Phone from './moveFocus';

export const moveFocus: typeof Phone.moveFocus = (control) => {
  if (control instanceof HTMLElement) control.focus({ preventScroll: true });
};
