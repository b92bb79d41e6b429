/*
 * Frames its children in a bordered, shadowed box whose look is picked by variant from a fixed
 * table. The look's border and shadow are applied here, and the whole look goes to PanelDecoration
 * for the ornaments. Those wait for a deferred second render, so the children appear first.
 */
import { type ReactNode, useDeferredValue } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { type Decoration, PanelDecoration } from './PanelDecoration';
import { withOpacity } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

const { colors, radius } = vmPremiumTheme;
const champagne = (opacity: number) => withOpacity(colors.champagne, opacity);

interface Look extends Decoration {
  border: string;
  shadow: string;
}

/**
 * Shared by the full looks; rail alone goes without them.
 */
const EDGES = ['right', 'bottom', 'cornerTick'] as const;

const PLAIN: Look = {
  border: colors.borderSoft,
  shadow: '0 14px 24px rgba(0,0,0,0.62)',
  glow: 0.012,
  shade: 0.044,
  strip: 0.18,
  hairlines: ['bevel', ...EDGES],
};

/**
 * Variants that spread PLAIN state only their differences, and a hairlines list replaces the
 * inherited one. So workout repeats PLAIN's four before adding two, while rail is left with just
 * its bevel. The satisfies check keeps the keys exact, and they become the allowed variants.
 */
const LOOKS = {
  panel: PLAIN,
  hero: {
    border: champagne(0.34),
    shadow: '0 10px 28px rgba(0,0,0,0.66)',
    glow: 0.026,
    shade: 0.07,
    strip: 0.52,
    glint: 0.22,
    hairlines: ['brightBevel', ...EDGES, 'rightRim', 'bottomRim'],
  },
  instrument: { ...PLAIN, border: champagne(0.24), glow: 0.016, shade: 0.052, strip: 0.2 },
  workout: {
    ...PLAIN,
    border: champagne(0.22),
    hairlines: [...PLAIN.hairlines, 'workoutLine', 'workoutSpark'],
  },
  rail: { ...PLAIN, glow: 0.008, shade: 0.03, strip: 0.12, hairlines: ['bevel'] },
} satisfies Record<string, Look>;

export interface VmPremiumPanelProps {
  children?: ReactNode;
  variant?: keyof typeof LOOKS;
  /** Of the outer box: margins. */
  style?: StyleProp<ViewStyle>;
  /** Of the framed box: padding and gaps. It has none of its own. */
  contentStyle?: StyleProp<ViewStyle>;
}

export function VmPremiumPanel({ children, variant = 'panel', style, contentStyle }: VmPremiumPanelProps) {
  // A name outside the table gets the plain look instead of undefined, and Object.hasOwn keeps
  // inherited names such as toString from matching.
  const look = Object.hasOwn(LOOKS, variant) ? LOOKS[variant] : PLAIN;
  // Too faint to be missed for a moment, and more work to draw than most of what a panel holds.
  const adorned = useDeferredValue(true, false);
  // The decoration comes before the children, so that it lies beneath them.
  return (
    <View style={[styles.outer, { boxShadow: look.shadow }, style]}>
      <View style={[styles.frame, { borderColor: look.border }, contentStyle]}>
        {adorned && <PanelDecoration look={look} />}
        {children}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  outer: { borderRadius: radius.panel },
  frame: {
    minHeight: 1,
    overflow: 'hidden',
    borderRadius: radius.panel,
    borderWidth: 1,
    backgroundColor: colors.surface,
  },
});
