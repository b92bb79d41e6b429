/*
 * Draws decoration around a tile that holds the caller's children: a soft glow, three thin orbits
 * and a dial of marks, in that order from back to front, with the tile on top. All widths are
 * multiples of the tile's size, so the whole emblem scales with one number. It is hidden from
 * screen readers and takes no touches.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, Path, RadialGradient } from 'react-native-svg';
import { gradientStops, useGradientId } from '@/ui/gradients';
import { lines, radius, surfaces, tones, withOpacity } from '@/ui/theme';

// Widths are measured in tiles.
const DIAL_WIDTH = 2;
/**
 * The glow is laid out at the dial's 2 tiles and scaled by 6.8 / 2 = 3.4 to reach this width.
 */
const GLOW_WIDTH = 6.8;
const ORBITS = [
  { width: 2.6, opacity: 0.18 },
  { width: 3.6, opacity: 0.11 },
  { width: 5, opacity: 0.06 },
];

const DIAL_MARKS = 60;

/** A tile in the middle of a lit dial. Only the tile takes room: the rest spreads under whatever stands around. */
export function Emblem({ size, children }: { size: number; children: ReactNode }) {
  // Centres a square on the tile, however large it is. For a size of 100 and 2 tiles, left and top
  // are 100 * (1 - 2) / 2 = -50 and the width is 200, so it sticks out by 50 on every side.
  const square = (tiles: number) => ({
    position: 'absolute' as const,
    left: (size * (1 - tiles)) / 2,
    top: (size * (1 - tiles)) / 2,
    width: size * tiles,
    height: size * tiles,
  });
  return (
    <View aria-hidden style={[styles.emblem, { width: size, height: size }]}>
      {/* Drawn small and stretched: a phone keeps a bitmap of every drawing, and this one would fill the screen. */}
      <View style={[square(DIAL_WIDTH), { transform: [{ scale: GLOW_WIDTH / DIAL_WIDTH }] }]}>
        <Glow />
      </View>
      {ORBITS.map(({ width, opacity }) => (
        <View key={width} style={[square(width), styles.orbit, { opacity }]} />
      ))}
      <View style={square(DIAL_WIDTH)}>
        <Dial />
      </View>
      <View style={[styles.tile, { borderRadius: size * 0.28 }]}>{children}</View>
    </View>
  );
}

/**
 * The last stop has opacity 0 at the circle's edge, so the glow fades out without a visible rim.
 */
function Glow() {
  const id = useGradientId();
  const { accent } = tones;
  return (
    <Svg width="100%" height="100%" viewBox="0 0 2 2">
      <Defs>
        <RadialGradient id={id}>
          {gradientStops([0, accent, 0.28], [25, accent, 0.13], [55, accent, 0.035], [100, accent, 0])}
        </RadialGradient>
      </Defs>
      <Circle cx={1} cy={1} r={1} fill={`url(#${id})`} />
    </Svg>
  );
}

function Dial() {
  // One path holds all the marks, 6 degrees apart. An array in a template string is joined with a
  // comma, so index 0 gives "M0.0,88.0L0.0,99.0". Every fifth mark reaches 99 and the others 93,
  // within the 100 units the view box has on each side.
  const marks = Array.from({ length: DIAL_MARKS }, (_, index) => {
    const angle = (2 * Math.PI * index) / DIAL_MARKS;
    const at = (reach: number) => [Math.sin(angle), Math.cos(angle)].map((part) => (part * reach).toFixed(1));
    return `M${at(88)}L${at(index % 5 === 0 ? 99 : 93)}`;
  });
  return (
    <Svg width="100%" height="100%" viewBox="-100 -100 200 200">
      <Path d={marks.join('')} stroke={tones.accent} strokeOpacity={0.5} strokeWidth={1.4} />
    </Svg>
  );
}

const styles = StyleSheet.create({
  emblem: { pointerEvents: 'none' },
  orbit: { borderRadius: radius.pill, borderWidth: 1, borderColor: tones.accent },
  tile: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.card,
    boxShadow: `inset 0 1px 0 ${withOpacity(tones.accent, 0.3)}`,
  },
});
