/*
 * Draws one metric as a wavy line with marks on it, in fixed units that the viewBox fits to the
 * space given. The metric's reading supplies shares of the width, and wavePath draws spans between
 * two shares: the whole track, the confirmed part and the preview beyond it. The same row index
 * and seed go into each span and mark, so that they all follow one curve.
 */
import Svg, { Circle, G, Path } from 'react-native-svg';
import { clamp } from '@/lib/numbers';
import { vmPremiumTheme } from '../vmPremiumTheme';
import { CHART, pulseY, wavePath } from './pulseLine';
import { readingOf, type TankMetric } from './tankMetrics';

const { colors } = vmPremiumTheme;
const GRID = [0, 0.25, 0.5, 0.75, 1].map((share) => `M${share * CHART.width} 4V42`).join('');

/** The marks at the chart's ends reach this far beyond it. */
export const CHART_BLEED = 6;
const FULL_WIDTH = CHART.width + 2 * CHART_BLEED;
export const CHART_ASPECT = FULL_WIDTH / CHART.height;
/**
 * Starts left of zero, so that zero is still the line's start and marks there aren't cut off.
 */
const VIEW_BOX = `${-CHART_BLEED} 0 ${FULL_WIDTH} ${CHART.height}`;

/** Past its goal a line is flat and red. */
export function PulseChart({ metric, rowIndex }: { metric: TankMetric; rowIndex: number }) {
  const { color, seed } = metric;
  const { confirmedShare, previewShare, isOver } = readingOf(metric);
  const ink = isOver ? colors.red : color;
  const track = wavePath(0, 1, rowIndex, isOver, seed);
  // Starts where the confirmed part ends. When the preview adds nothing the path is empty, and the
  // bead is left out too.
  const preview = wavePath(confirmedShare, previewShare, rowIndex, isOver, seed);
  const confirmed = isOver ? track : wavePath(0, confirmedShare, rowIndex, false, seed);
  // pulseY takes a percent where wavePath takes shares, hence the factor of 100.
  const pointAt = (share: number) => ({
    cx: share * CHART.width,
    cy: isOver ? CHART.level : pulseY(share * 100, rowIndex, seed),
  });
  // Kept 1.5 % away from either end. The height is worked out from the clamped share, so the bead
  // stays on the line.
  const bead = pointAt(clamp(confirmedShare, 0.015, 0.985));
  const marker = pointAt(previewShare);

  // Later shapes cover earlier ones: wide faint strokes lie under thin ones as a glow, and the
  // marks come last. The dot at the goal keeps the metric's own colour and only fades when the
  // line turns red.
  return (
    <Svg width="100%" height="100%" viewBox={VIEW_BOX}>
      <Path d={GRID} stroke={colors.champagne} strokeOpacity={0.16} strokeDasharray="2 3" />
      <G fill="none" stroke={ink} strokeLinecap="round" strokeLinejoin="round">
        <Path d={track} strokeOpacity={0.17} />
        {!!preview && <Path d={preview} strokeWidth={4} strokeOpacity={0.1} />}
        {!!preview && <Path d={preview} strokeWidth={1.2} strokeOpacity={0.68} />}
        {!!confirmed && <Path d={confirmed} strokeWidth={5} strokeOpacity={0.2} />}
        {!!confirmed && <Path d={confirmed} strokeWidth={1.9} />}
        {!!confirmed && <Path d={confirmed} stroke={colors.text} strokeWidth={0.5} strokeOpacity={0.6} />}
      </G>
      {!!preview && (
        <>
          <Circle {...bead} r={6} fill={ink} fillOpacity={0.2} />
          <Circle {...bead} r={3.4} fill={colors.surface} stroke={colors.text} strokeWidth={0.8} />
          <Circle {...bead} r={1.6} fill={ink} />
        </>
      )}
      <Path d={`M${marker.cx} ${marker.cy - 13}v13`} stroke={ink} strokeOpacity={0.8} />
      <Circle {...marker} r={2.8} fill={colors.text} stroke={ink} strokeWidth={1.4} />
      <Circle cx={CHART.width} cy={CHART.level} r={2.2} fill={color} fillOpacity={isOver ? 0.25 : 0.9} />
    </Svg>
  );
}
