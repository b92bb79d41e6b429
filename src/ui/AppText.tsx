import { createContext, type Ref, use } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';
import { useScaledText } from './textScale';
import { type Tone, tones } from './theme';
import { useLargeText } from './useLargeText';
import { vmPremiumTheme } from './vmPremiumTheme';

const { typography } = vmPremiumTheme;

export const textStyles = StyleSheet.create({
  display: { fontSize: typography.heroTitle, lineHeight: 44, fontWeight: '700', letterSpacing: -0.6 },
  title: { fontSize: typography.screenTitleCompact, lineHeight: 36, fontWeight: '700', letterSpacing: -0.4 },
  heading: { fontSize: typography.sectionTitle, lineHeight: 26, fontWeight: '700' },
  subheading: { fontSize: typography.cardTitle, lineHeight: 24, fontWeight: '700' },
  figure: {
    fontSize: typography.metricValue,
    lineHeight: 28,
    fontWeight: '700',
    fontVariant: ['tabular-nums'],
  },
  body: { fontSize: 16, lineHeight: 22, fontWeight: '400' },
  bodyStrong: { fontSize: 16, lineHeight: 22, fontWeight: '500' },
  small: { fontSize: typography.body, lineHeight: 20, fontWeight: '400' },
  smallStrong: { fontSize: typography.body, lineHeight: 20, fontWeight: '500' },
  meta: { fontSize: typography.meta, lineHeight: 16, fontWeight: '400' },
  eyebrow: {
    fontSize: typography.meta,
    lineHeight: 16,
    fontWeight: '700',
    letterSpacing: 1.1,
    textTransform: 'uppercase',
  },
});

export type TextVariant = keyof typeof textStyles;

/** What is large already grows less, or a single Russian word would be wider than the screen. */
const MAX_SCALE: Partial<Record<TextVariant, number>> = {
  display: 1.3,
  title: 1.4,
  heading: 1.7,
  subheading: 1.8,
};

const InsideText = createContext(false);

const ARROWS = '↗→›▸▾▴⌄⌃';

/** The arrow that ends a text never stands on a line of its own. */
function keepArrow(text: AppTextProps['children']) {
  if (typeof text !== 'string' || text === '' || !ARROWS.includes(text.slice(-1))) return text;
  return text.replace(/ +(?=.$)/, (blanks) => '\u00a0'.repeat(blanks.length));
}

export interface AppTextProps extends TextProps {
  variant?: TextVariant;
  tone?: Tone;
  /** In place of a tone, for a nutrient's colour. */
  color?: string;
  centered?: boolean;
  ref?: Ref<Text>;
}

/**
 * All text of the app. Nested in another, it inherits what it doesn't set.
 * `numberOfLines` holds at ordinary sizes only: enlarged text wraps rather than losing its end.
 */
export function AppText({
  variant,
  tone,
  color,
  centered,
  numberOfLines,
  style,
  children,
  ...rest
}: AppTextProps) {
  const nested = use(InsideText);
  const largeText = useLargeText();
  const maxScale = variant && MAX_SCALE[variant];
  const live = rest['aria-live'];
  const textColor = color ?? (tone && tones[tone]);
  const scaledStyle = useScaledText(
    [
      !nested && [styles.root, textStyles.body],
      variant && textStyles[variant],
      textColor !== undefined && { color: textColor },
      centered && styles.centered,
      style,
    ],
    maxScale,
  );

  return (
    <InsideText value={true}>
      <Text
        maxFontSizeMultiplier={maxScale}
        numberOfLines={largeText ? undefined : numberOfLines}
        // Android's text does not know `aria-live`.
        accessibilityLiveRegion={live === 'off' ? 'none' : live}
        style={scaledStyle}
        {...rest}
      >
        {keepArrow(children)}
      </Text>
    </InsideText>
  );
}

const styles = StyleSheet.create({
  root: { color: tones.text, maxWidth: '100%' },
  centered: { textAlign: 'center' },
});
