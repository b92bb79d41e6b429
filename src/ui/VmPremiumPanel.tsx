import { type ReactNode, useDeferredValue } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, RadialGradient, Rect } from 'react-native-svg';
import { gradientStops, useGradientId } from './gradients';
import { withOpacity } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

const { colors, radius } = vmPremiumTheme;
const champagne = (opacity: number) => withOpacity(colors.champagne, opacity);
const red = (opacity: number) => withOpacity(colors.red, opacity);

const hairlines = StyleSheet.create({
  bevel: { top: 0, left: 10, right: 10, height: 1, backgroundColor: champagne(0.11) },
  brightBevel: { top: 0, left: 10, right: 10, height: 1, backgroundColor: champagne(0.28) },
  right: { right: 0, top: 18, bottom: 18, width: 1, backgroundColor: champagne(0.075) },
  bottom: { bottom: 0, left: 22, right: 22, height: 1, backgroundColor: champagne(0.06) },
  cornerTick: { top: 0, right: 16, width: 36, height: 1, backgroundColor: champagne(0.18) },
  rightRim: { right: 0, top: 26, bottom: 0, width: 1, backgroundColor: red(0.24) },
  bottomRim: { bottom: 0, left: 28, right: 0, height: 1, backgroundColor: red(0.1) },
  workoutLine: { right: 28, bottom: 28, width: 160, height: 1, backgroundColor: champagne(0.075) },
  workoutSpark: { right: 18, bottom: 24, width: 28, height: 1, backgroundColor: champagne(0.2) },
});

interface Look {
  border: string;
  shadow: string;
  /** Opacities of the glow from above, the shade from below, the strip along the top and its red glint. */
  glow: number;
  shade: number;
  strip: number;
  glint?: number;
  hairlines: (keyof typeof hairlines)[];
}

const EDGES = ['right', 'bottom', 'cornerTick'] as const;

const PLAIN: Look = {
  border: colors.borderSoft,
  shadow: '0 14px 24px rgba(0,0,0,0.62)',
  glow: 0.012,
  shade: 0.044,
  strip: 0.18,
  hairlines: ['bevel', ...EDGES],
};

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
  const look = Object.hasOwn(LOOKS, variant) ? LOOKS[variant] : PLAIN;
  // Too faint to be missed for a moment, and more work to draw than most of what a panel holds.
  const adorned = useDeferredValue(true, false);
  return (
    <View style={[styles.outer, { boxShadow: look.shadow }, style]}>
      <View style={[styles.frame, { borderColor: look.border }, contentStyle]}>
        {adorned && (
          <View aria-hidden style={styles.decoration}>
            <PanelBackdrop look={look} />
            <PanelMaterial look={look} />
          </View>
        )}
        {children}
      </View>
    </View>
  );
}

function PanelBackdrop({ look: { glow, shade, strip, glint } }: { look: Look }) {
  const id = useGradientId();
  return (
    <Svg width="100%" height="100%">
      <Defs>
        <RadialGradient id={`${id}glow`}>
          {gradientStops(
            [0, colors.champagne, glow],
            [46, colors.champagne, glow * 0.22],
            [100, colors.champagne, 0],
          )}
        </RadialGradient>
        <RadialGradient id={`${id}shade`}>
          {gradientStops([0, colors.black, shade], [52, colors.black, shade * 0.26], [100, colors.black, 0])}
        </RadialGradient>
        <LinearGradient id={`${id}strip`}>
          {gradientStops(
            [0, colors.champagne, 0],
            [38, colors.champagne, strip * 0.72],
            [68, colors.champagne, strip],
            [80, colors.red, glint ?? strip * 0.22],
            [100, colors.champagne, 0],
          )}
        </LinearGradient>
      </Defs>
      <Rect width="100%" height="100%" fill={colors.surface} />
      <Ellipse cx="52%" cy="-12%" rx="112%" ry="42%" fill={`url(#${id}glow)`} />
      <Ellipse cx="104%" cy="116%" rx="126%" ry="58%" fill={`url(#${id}shade)`} />
      {/* In points: as a share of the height it would be a band on a tall card. */}
      <Rect y={1} width="100%" height={0.75} fill={`url(#${id}strip)`} />
    </Svg>
  );
}

function PanelMaterial({ look }: { look: Look }) {
  return look.hairlines.map((name) => <View key={name} style={[styles.hairline, hairlines[name]]} />);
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
  decoration: { ...StyleSheet.absoluteFill, zIndex: -1, pointerEvents: 'none' },
  hairline: { position: 'absolute' },
});
