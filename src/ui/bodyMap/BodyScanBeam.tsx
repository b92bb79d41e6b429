/*
 * Draws a thin glowing line that follows the scanner's position over the figure. One animated
 * value drives both the offset and the opacity, so the beam fades at the two ends of its path
 * without state or timers of its own. The gradient fades it toward its left and right edges.
 */
import { Animated, StyleSheet } from 'react-native';
import Svg, { Defs, LinearGradient, Rect } from 'react-native-svg';
import { gradientStops, useGradientId } from '../gradients';
import { BODY_MAP } from './bodyMap';
import { type BodyScan, SCAN_BOTTOM, SCAN_TOP } from './useBodyScanner';

const HEIGHT = 12;
const BRIGHTEST = 0.8;
/** How far the beam travels while it fades in or out. */
const FADE = 88;
const GOLD = '#f6d991';

/** Lies over a `BodyMapGraphic` of the same width, in the same parent. */
export function BodyScanBeam({ width, position, running }: BodyScan & { width: number }) {
  const id = `scan-${useGradientId()}`;
  const fill = `url(#${id})`;
  const scale = width / BODY_MAP.width;
  // Figure rows become offsets on the screen: add artY, then scale. At a width of 112, row 30
  // gives 58 * 112 / 1200, about 5.4, and row 1730 about 164.1.
  const translateY = position.interpolate({
    inputRange: [SCAN_TOP, SCAN_BOTTOM],
    outputRange: [SCAN_TOP, SCAN_BOTTOM].map((row) => (row + BODY_MAP.artY) * scale),
  });
  const opacity = position.interpolate({
    inputRange: [SCAN_TOP, SCAN_TOP + FADE, SCAN_BOTTOM - FADE, SCAN_BOTTOM],
    outputRange: [0, BRIGHTEST, BRIGHTEST, 0],
  });
  // The hook above has to run on every render, so this return must stay below it.
  if (!running) return null;

  return (
    <Animated.View
      aria-hidden
      renderToHardwareTextureAndroid
      testID="scan-beam"
      style={[styles.beam, { opacity, transform: [{ translateY }] }]}
    >
      <Svg width={width} height={HEIGHT}>
        <Defs>
          <LinearGradient id={id}>
            {gradientStops(
              [0, GOLD, 0],
              [25, GOLD, 0.35],
              [50, '#fff0ba', 1],
              [75, GOLD, 0.35],
              [100, GOLD, 0],
            )}
          </LinearGradient>
        </Defs>
        <Rect y={1} width={width} height={10} fill={fill} opacity={0.06} />
        <Rect y={4} width={width} height={4} fill={fill} opacity={0.12} />
        <Rect y={5.5} width={width} height={1} fill={fill} />
      </Svg>
    </Animated.View>
  );
}

/**
 * Shifted up by half its height, so that the middle of the beam, not its upper edge, lies on the
 * row.
 */
const styles = StyleSheet.create({
  beam: { position: 'absolute', top: -HEIGHT / 2, left: 0, pointerEvents: 'none' },
});
