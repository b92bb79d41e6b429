import { AccessibilityInfo, type View } from 'react-native';

/** Takes the screen reader to a control; in a browser, the keyboard too. Also serves as a `ref`. */
export function moveFocus(control: View | null): void {
  if (control) AccessibilityInfo.sendAccessibilityEvent(control, 'focus');
}
