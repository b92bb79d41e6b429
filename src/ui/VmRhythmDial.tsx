/*
 * Shows a percentage as a figure inside a ring, with a dash when there is none. The input is first
 * made a number from 0 to 100 or null; from that come the rounded figure, the spoken label and the
 * share of the ring that is filled. The ring is drawn after the first frame, behind text that is
 * there from the start.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, RadialGradient } from 'react-native-svg';
import { clamp } from '@/lib/numbers';
import { AppText } from './AppText';
import { gradientStops, useGradientId } from './gradients';
import { RingArc } from './RingArc';
import { useTextScale } from './textScale';
import { usePastFirstFrame } from './usePastFirstFrame';
import { vmPremiumTheme } from './vmPremiumTheme';

const { colors } = vmPremiumTheme;
/**
 * The middle of the 108 by 108 viewBox. RingArc gets the same 54 as a plain number, so the two
 * must change together.
 */
const CENTER = { cx: 54, cy: 54 };

/** One percentage for the whole day. Grows with the member's text size, so that the figure stays inside. */
export function VmRhythmDial({ percent, label = 'день' }: { percent?: number | null; label?: string }) {
  const isDrawn = usePastFirstFrame();
  // 100 at ordinary text size, 130 at a scale of 1.3.
  const side = 100 * useTextScale();
  // Out of range is pulled in, so 130 becomes 100 and -5 becomes 0. Missing, NaN and infinite
  // values become null, which keeps "no data" apart from a true 0.
  const known = typeof percent === 'number' && Number.isFinite(percent) ? clamp(percent, 0, 100) : null;
  // Only the figure is rounded. At 99.6 it reads 100, in the smaller type, while the ring is
  // filled to 0.996.
  const whole = known === null ? null : Math.round(known);

  return (
    <View
      accessible
      role="img"
      aria-label={`${label}: ${whole === null ? 'нет данных' : `${whole}%`}`}
      style={[styles.dial, { width: side, height: side }]}
    >
      {isDrawn && <Rings side={side} share={(known ?? 0) / 100} />}
      <AppText style={[styles.figure, whole === 100 && styles.threeDigits]}>
        {whole ?? '—'}
        {whole !== null && <AppText style={styles.percentSign}>%</AppText>}
      </AppText>
      <AppText tone="accentSoft" style={styles.label}>
        {label}
      </AppText>
    </View>
  );
}

/**
 * Units here are those of the viewBox and scale with side. The arc lies exactly on the silver
 * track: radius 35 and width 8 cover 31 to 39, which leaves a gap around the inner disc of radius
 * 28.
 */
function Rings({ side, share }: { side: number; share: number }) {
  const id = useGradientId();
  return (
    <Svg width={side} height={side} viewBox="0 0 108 108" style={styles.drawing}>
      <Defs>
        <RadialGradient id={`${id}glow`}>
          {gradientStops([0, colors.champagne, 0.07], [100, colors.champagne, 0])}
        </RadialGradient>
        <LinearGradient id={`${id}arc`} x1="0%" y1="0%" x2="100%" y2="100%">
          {gradientStops([0, colors.silver, 0.38], [58, colors.champagne, 1], [100, colors.red, 1])}
        </LinearGradient>
      </Defs>
      <Circle {...CENTER} r={48} fill={`url(#${id}glow)`} />
      <Circle {...CENTER} r={45} fill="none" stroke={colors.champagne} strokeOpacity={0.09} />
      <Circle {...CENTER} r={35} fill="none" stroke={colors.silver} strokeOpacity={0.16} strokeWidth={8} />
      <RingArc center={54} radius={35} width={8} share={share} stroke={`url(#${id}arc)`} />
      <Circle
        {...CENTER}
        r={28}
        fill={colors.black}
        fillOpacity={0.5}
        stroke={colors.champagne}
        strokeOpacity={0.22}
      />
    </Svg>
  );
}

/**
 * The drawing is positioned absolutely, so it takes no room and the texts centre as if alone. The
 * dial lets touches through to what lies under it.
 */
const styles = StyleSheet.create({
  dial: { alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
  drawing: { position: 'absolute' },
  figure: { fontSize: 24, lineHeight: 24, fontWeight: '500' },
  // At full size these two would run into the ring.
  threeDigits: { fontSize: 20 },
  percentSign: { fontSize: 12 },
  label: { marginBottom: 2, fontSize: 10, lineHeight: 12 },
});
