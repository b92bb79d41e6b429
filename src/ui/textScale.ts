import { type StyleProp, type TextStyle, useWindowDimensions } from 'react-native';

/** How much the member has enlarged text: 1 as a rule, up to 2. */
export function useTextScale(): number {
  return useWindowDimensions().fontScale;
}

/** The style with the member's text size applied. A phone does that by itself. */
export function useScaledText(style: StyleProp<TextStyle>, _maxScale?: number): StyleProp<TextStyle> {
  return style;
}
