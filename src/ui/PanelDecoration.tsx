/*
 * Paints what lies behind a panel's content: a surface with a glow, a shade and a thin strip in
 * one SVG, then hairlines as plain views over it. A `Decoration` supplies the strengths and names
 * the hairlines, while colours and positions are fixed here. The whole is hidden from screen
 * readers and lets touches through.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, RadialGradient, Rect } from 'react-native-svg';
import { gradientStops, useGradientId } from './gradients';
import { withOpacity } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

const { colors } = vmPremiumTheme;
const champagne = (opacity: number) => withOpacity(colors.champagne, opacity);
const red = (opacity: number) => withOpacity(colors.red, opacity);

/**
 * The keys are the names a `Decoration` may list. `position: 'absolute'` comes from
 * `styles.hairline`, without which these offsets would not pin the lines to the edges.
 */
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

export interface Decoration {
  /** Opacities of the glow from above, the shade from below, the strip along the top and its red glint. */
  glow: number;
  shade: number;
  strip: number;
  /**
   * Left out, it is 0.22 of `strip`: a strip of 0.5 gives a glint of 0.11. An explicit 0 is kept
   * and leaves no red.
   */
  glint?: number;
  hairlines: (keyof typeof hairlines)[];
}

/** Behind a panel's content. In a file of its own, which is run only after the app's first drawing. */
export function PanelDecoration({ look }: { look: Decoration }) {
  return (
    <View aria-hidden style={styles.decoration}>
      <PanelBackdrop look={look} />
      <PanelMaterial look={look} />
    </View>
  );
}

/**
 * One id with three suffixes serves the three gradients, and the fills must repeat the same
 * suffixes. Both ellipses are centred outside the panel, so only their fading edges show: the glow
 * reaches down to -12 + 42 = 30% of the height, the shade up to 116 - 58 = 58%.
 */
function PanelBackdrop({ look: { glow, shade, strip, glint } }: { look: Decoration }) {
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

/**
 * The name is the React key, so a look should list each hairline once. Later names are drawn over
 * earlier ones.
 */
function PanelMaterial({ look }: { look: Decoration }) {
  return look.hairlines.map((name) => <View key={name} style={[styles.hairline, hairlines[name]]} />);
}

/**
 * The negative `zIndex` puts the decoration beneath its siblings, whatever their order.
 */
const styles = StyleSheet.create({
  decoration: { ...StyleSheet.absoluteFill, zIndex: -1, pointerEvents: 'none' },
  hairline: { position: 'absolute' },
});
