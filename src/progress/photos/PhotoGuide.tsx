/*
 * Draws a posing guide as a single vector picture: a figure from the front or the side, a ground
 * line, corner marks, and a dashed line ending at a small phone. Callers choose the view with
 * `side`. The drawing is hidden from screen readers, so any instruction must also be given in
 * words elsewhere.
 */
import { type ImageRequireSource, StyleSheet, View } from 'react-native';
import Svg, { Image, Path, Rect } from 'react-native-svg';
import { surfaces, tones } from '@/ui/theme';
import type { BodyPhotos } from './photoAnalysis';

const FIGURES: Record<keyof BodyPhotos, ImageRequireSource> = {
  front: require('../../../assets/images/body-front.webp'),
  side: require('../../../assets/images/body-side.webp'),
};

/**
 * Four separate L-shaped strokes, 40 units inside the 600 by 900 view box; the first runs from
 * (40,110) up to (40,40) and right to (110,40).
 */
const CORNERS = 'M40 110V40H110M490 40H560V110M560 790V860H490M110 860H40V790';

/** How to stand before the mirror: whole in the picture, with the phone at the height of the chest. */
export function PhotoGuide({ side }: { side: keyof BodyPhotos }) {
  // Later shapes cover earlier ones. The phone spans y 222 to 302, so its middle is 262, the
  // height of the dashed line, whose end its filled body hides.
  return (
    <View aria-hidden style={styles.guide}>
      <Svg width="100%" height="100%" viewBox="0 0 600 900">
        <Rect width={600} height={900} fill={surfaces.raised} />
        <Path d="M90 836H510" stroke={tones.muted} strokeWidth={3} strokeOpacity={0.6} />
        <Image href={FIGURES[side]} x={105} y={68} width={390} height={780} />
        <Path d={CORNERS} fill="none" stroke={tones.accentSoft} strokeWidth={7} strokeLinecap="round" />
        <Path
          d="M66 262H534"
          stroke={tones.accent}
          strokeWidth={3}
          strokeDasharray="10 12"
          strokeOpacity={0.7}
        />
        <Rect
          x={506}
          y={222}
          width={44}
          height={80}
          rx={9}
          fill={surfaces.card}
          stroke={tones.accent}
          strokeWidth={5}
        />
        <Rect x={519} y={234} width={18} height={6} rx={3} fill={tones.accent} />
      </Svg>
    </View>
  );
}

/**
 * The same 2:3 as the view box, so the drawing fills the frame without empty bands.
 */
const styles = StyleSheet.create({ guide: { width: '100%', aspectRatio: 2 / 3 } });
