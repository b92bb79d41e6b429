import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { iconPaths } from './iconPaths';
import { useTextScale } from './textScale';
import { type Tone, tones } from './theme';
import { usePastFirstFrame } from './usePastFirstFrame';
import { vmPremiumTheme } from './vmPremiumTheme';

/** More are added with `npx tsx scripts/icons.ts <name>…`. */
export type IconName = keyof typeof iconPaths;

interface IconProps {
  name: IconName;
  size?: number;
  tone?: Tone;
  color?: string;
}

/** Silent for a screen reader: the text or the button around it carries the meaning. */
export function Icon({
  name,
  size = vmPremiumTheme.components.iconDefault,
  tone = 'soft',
  color,
}: IconProps) {
  // Grows a little with the text, or it would be lost beside it.
  const side = size * Math.min(useTextScale(), 1.35);
  if (!usePastFirstFrame()) return <View aria-hidden style={{ width: side, height: side }} />;
  return (
    <View aria-hidden>
      <Svg width={side} height={side} viewBox="0 0 24 24">
        <Path d={iconPaths[name]} fill={color ?? tones[tone]} />
      </Svg>
    </View>
  );
}
