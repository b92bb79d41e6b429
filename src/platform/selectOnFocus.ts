import type { SelectOnFocus } from './selectOnFocus.types';

/** Left on, Android selects once more at the focused input's next layout, which the first digit may cause. */
export const selectOnFocus: SelectOnFocus = ({ focused, onFocus }) => ({
  selectTextOnFocus: !focused,
  onFocus,
});
