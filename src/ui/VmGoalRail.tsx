/*
 * Pictures progress towards a goal as a horizontal line with a marker and, where the geometry asks
 * for it, a dot and an overflow stretch. VmGoalRail reserves the height and holds the drawing back
 * until the first frame has passed; Rail then takes its positions from goalRailGeometry and paints
 * from the track upwards, so later shapes cover earlier ones.
 */
import { View } from 'react-native';
import Svg, { Circle, Defs, G, Line, LinearGradient } from 'react-native-svg';
import { goalRailGeometry, type Metric, RAIL_END, RAIL_START } from './goalRailGeometry';
import { gradientStops, useGradientId } from './gradients';
import { usePastFirstFrame } from './usePastFirstFrame';
import { vmPremiumTheme } from './vmPremiumTheme';

const { colors, rails } = vmPremiumTheme;
/**
 * The middle of the viewBox, which is 12 units high; the lines of track, fill and overflow lie on
 * it.
 */
const Y = 6;
const WHITE = '#FFFFFF';

export interface VmGoalRailProps {
  current?: Metric;
  target?: Metric;
  color: string;
  /** Whether going over the goal is something to warn of. */
  overflowRisk?: boolean;
}

/** Silent for a screen reader: the figures it pictures belong beside it. */
export function VmGoalRail(props: VmGoalRailProps) {
  // The box around the drawing has its full height from the start, so the rail's late arrival
  // shifts nothing below it.
  const isDrawn = usePastFirstFrame();
  return (
    <View aria-hidden style={{ height: rails.hitHeight }}>
      {isDrawn && <Rail {...props} />}
    </View>
  );
}

function Rail({ current, target, color, overflowRisk = false }: VmGoalRailProps) {
  // Both gradients build their ids on this one, and the strokes must name them with the same
  // endings, glow and fill.
  const id = useGradientId();
  // These x positions are in units of the viewBox, 100 across. It is stretched to the width of the
  // rail without keeping its proportions, so 50 is the middle at any width.
  const { overflow, markerX, valueX, fillX, hasDot } = goalRailGeometry(current, target, overflowRisk);
  const track = { x1: RAIL_START, x2: RAIL_END, y1: Y, y2: Y, strokeLinecap: 'round' } as const;
  // Same line as the track, ended at fillX. It is drawn only when that lies beyond RAIL_START,
  // since a line of no length would still show its round cap as a spot.
  const filled = { ...track, x2: fillX };
  // A level line has no height, and a gradient measured by the line's own box would not be drawn.
  const alongFill = { gradientUnits: 'userSpaceOnUse', x1: RAIL_START, x2: fillX, y1: Y, y2: Y } as const;
  // The red of an overflow replaces the metric's colour on the dot alone; the fill keeps it, and
  // the stretch from marker to value has its own.
  const dotColor = overflow ? colors.red : color;

  return (
    <Svg width="100%" height={rails.hitHeight} viewBox="0 0 100 12" preserveAspectRatio="none">
      <Defs>
        <LinearGradient id={`${id}glow`} {...alongFill}>
          {gradientStops([0, color, 0], [70, color, 0.2], [100, color, 1])}
        </LinearGradient>
        <LinearGradient id={`${id}fill`} {...alongFill}>
          {gradientStops([0, colors.ink, 0.34], [44, color, 0.76], [100, color, 1])}
        </LinearGradient>
      </Defs>
      <Line {...track} stroke={colors.black} opacity={0.56} strokeWidth={5} />
      <Line {...track} stroke={colors.silver} opacity={0.15} strokeWidth={2.5} />
      {fillX > RAIL_START && (
        <G>
          <Line {...filled} stroke={`url(#${id}glow)`} opacity={0.14} strokeWidth={5.5} />
          <Line {...filled} stroke={`url(#${id}fill)`} strokeWidth={2.8} />
          <Line {...filled} y1={4.8} y2={4.8} stroke={WHITE} opacity={0.18} strokeWidth={0.65} />
        </G>
      )}
      {overflow && (
        <Line {...track} x1={markerX} x2={valueX} stroke={rails.colors.overflow} strokeWidth={2.8} />
      )}
      <Line
        x1={markerX}
        x2={markerX}
        y1={2.6}
        y2={9.4}
        stroke={colors.ink}
        opacity={0.74}
        strokeWidth={0.9}
        strokeLinecap="round"
      />
      {hasDot && (
        <G>
          <Circle cx={valueX} cy={Y} r={3.2} fill={dotColor} opacity={0.11} />
          <Circle cx={valueX} cy={Y} r={1.55} fill={dotColor} opacity={0.82} />
          <Circle cx={valueX} cy={5.5} r={0.52} fill={WHITE} opacity={0.42} />
        </G>
      )}
    </Svg>
  );
}
