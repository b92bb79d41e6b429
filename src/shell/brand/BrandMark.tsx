/*
 * Draws the logo as an SVG scaled from a 512-unit square to the requested size. The ring is an arc
 * of radius 230 around (256, 256), left open at the upper right, and the centre of the red dot
 * lies on that same circle, inside the gap. Ring and letter share one gradient.
 */
import { View } from 'react-native';
import Svg, { Circle, Defs, LinearGradient, Path } from 'react-native-svg';
import { gradientStops, useGradientId } from '@/ui/gradients';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';

const { colors } = vmPremiumTheme;

/** The logo, as in assets/brand/mark.svg. */
export function BrandMark({ size }: { size: number }) {
  // Both paths find the gradient through this id. It is laid out in drawing units, so its colours
  // run across the two shapes as one and do not start again in each.
  const id = useGradientId();
  return (
    <View aria-hidden>
      <Svg width={size} height={size} viewBox="0 0 512 512" fill="none">
        <Defs>
          <LinearGradient id={id} x1={130} y1={30} x2={380} y2={490} gradientUnits="userSpaceOnUse">
            {gradientStops([0, colors.ink, 1], [45, colors.champagne, 1], [100, colors.champagneSoft, 1])}
          </LinearGradient>
        </Defs>
        <Path
          d="M464.5 158.8A230 230 0 1 1 353.2 47.5"
          stroke={`url(#${id})`}
          strokeWidth={24}
          strokeLinecap="round"
        />
        <Path d="M128 164h70l75 177 78-177h33L272 410h-34z" fill={`url(#${id})`} />
        <Circle cx={418.6} cy={93.4} r={27} fill={colors.red} />
      </Svg>
    </View>
  );
}
