import { LayoutAnimation } from 'react-native';
import { reducedMotion } from '@/platform/reducedMotion';

/** Eases the next change of the layout on a phone; a browser makes it at once. */
export function animateShoppingLayout() {
  if (reducedMotion.get()) return;
  LayoutAnimation.configureNext(LayoutAnimation.create(180, 'easeInEaseOut', 'opacity'));
}
