import type { SelectOnFocus } from './selectOnFocus.types';

/** The built-in prop selects from a timer. On a busy page keys come before it, and the next one replaces them. */
export const selectOnFocus: SelectOnFocus = ({ onFocus }) => ({
  onFocus(event) {
    const input = event.target as unknown as HTMLInputElement;
    input.select();
    // A tap puts its cursor after the focus, so the text is selected again unless typing has begun.
    const timer = setTimeout(() => document.activeElement === input && input.select());
    input.addEventListener('input', () => clearTimeout(timer), { once: true });
    onFocus?.(event);
  },
});
