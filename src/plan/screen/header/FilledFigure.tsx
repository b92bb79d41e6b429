import { StyleSheet, View } from 'react-native';
import { AppText, type TextVariant } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { tones, withOpacity } from '@/ui/theme';
import { vmPremiumTheme } from '@/ui/vmPremiumTheme';
import type { HeroFigure } from './heroFigures';

/** Percent of a line that is blank above the digits, and again below them. */
const BLANK_EDGE = 20;
/** Darker than a figure that is still empty, or the edge of the gold would not show. */
const UNFILLED = withOpacity(tones.soft, 0.8);

interface FilledFigureProps {
  figure: HeroFigure;
  letter?: string;
  color: string;
  variant: TextVariant;
}

/** The target, filling with colour from below as the day's food covers it, and with red from above past it. */
export function FilledFigure({ figure, letter, color, variant }: FilledFigureProps) {
  const text = letter ? `${letter} ${figure.text}` : figure.text;
  const copy = (edge: 'top' | 'bottom', percent: number, copyColor: string) =>
    percent > 0 && (
      <View testID="clipped-on-purpose" style={[styles.clip, { [edge]: 0, height: heightOver(percent) }]}>
        <AppText
          variant={variant}
          color={copyColor}
          style={[styles.digits, styles.copy, { [edge]: 0 }, edge === 'top' && styles.glow]}
        >
          {text}
        </AppText>
      </View>
    );

  return (
    <View accessible role="img" aria-label={figure.spoken} style={styles.figure}>
      <View aria-hidden>
        <AppText variant={variant} color={figure.fillWidth > 0 ? UNFILLED : tones.text} style={styles.digits}>
          {text}
        </AppText>
        {copy('bottom', figure.fillWidth, color)}
        {copy('top', figure.overflowHeight, tones.danger)}
      </View>
      {figure.isOver && <Icon name="arrow-up-bold" size={14} tone="danger" />}
    </View>
  );
}

/** Measured against the whole line, the first fifth of the day would colour nothing. */
function heightOver(percentOfDigits: number): `${number}%` {
  return percentOfDigits >= 100 ? '100%' : `${BLANK_EDGE + percentOfDigits * (1 - BLANK_EDGE / 50)}%`;
}

const styles = StyleSheet.create({
  figure: { flexDirection: 'row', alignItems: 'center' },
  digits: { fontVariant: ['tabular-nums'] },
  // Wider than the text, so that rounding never wraps the copy and the glow has room.
  clip: { position: 'absolute', left: 0, right: -8, overflow: 'hidden' },
  copy: { position: 'absolute', left: 0 },
  glow: { textShadowColor: vmPremiumTheme.colors.redGlow, textShadowRadius: 6 },
});
