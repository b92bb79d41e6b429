/*
 * Draws a filled accent block: an icon and a title in one row, the body below. Text and icon all
 * take the `onAccent` tone, because the fill is the accent colour itself.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { radius, space, tones } from '@/ui/theme';
import { Prose } from './Prose';

interface AccentBlockProps {
  icon: IconName;
  title: string;
  /** The title in capitals. */
  loud?: boolean;
  body: string;
}

/** The one thing to take away from a panel. */
export function AccentBlock({ icon, title, loud, body }: AccentBlockProps) {
  return (
    <View style={styles.block}>
      <View style={styles.title}>
        <Icon name={icon} tone="onAccent" />
        <AppText variant={loud ? 'eyebrow' : 'bodyStrong'} tone="onAccent" style={styles.flexible}>
          {title}
        </AppText>
      </View>
      <Prose tone="onAccent">{body}</Prose>
    </View>
  );
}

/**
 * `flexible` gives the title the room left by the icon, so a long title wraps inside the block
 * rather than running past its edge.
 */
const styles = StyleSheet.create({
  block: { gap: space.xs, padding: space.md, borderRadius: radius.row, backgroundColor: tones.accent },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.sm },
  flexible: { flex: 1 },
});
