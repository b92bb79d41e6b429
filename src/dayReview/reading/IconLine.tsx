/*
 * Puts a text beside an icon, with the icon centred in a box as tall as one line of the text.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from '@/ui/Icon';
import { useTextScale } from '@/ui/textScale';
import { space, type Tone, tones } from '@/ui/theme';
import { Prose } from './Prose';

interface IconLineProps {
  icon: IconName;
  iconColor?: string;
  tone?: Tone;
  children: string;
}

/** A sentence or two behind an icon that stands level with their first line. */
export function IconLine({ icon, iconColor = tones.accent, tone, children }: IconLineProps) {
  // Grows with the text scale: 25 at scale 1, 37.5 at 1.5. With a fixed height the icon would sit
  // above the middle of the first line once the text is enlarged.
  const lineHeight = 25 * useTextScale();
  return (
    <View style={styles.line}>
      <View style={[styles.icon, { height: lineHeight }]}>
        <Icon name={icon} color={iconColor} />
      </View>
      <Prose tone={tone} style={styles.text}>
        {children}
      </Prose>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', gap: space.md },
  icon: { justifyContent: 'center' },
  text: { flex: 1 },
});
