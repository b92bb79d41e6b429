/*
 * Draws an icon inside a thin accent ring, sized by the icon and its padding.
 */
import { StyleSheet, View } from 'react-native';
import { Icon, type IconName } from './Icon';
import { lines, radius, space, surfaces, type Tone } from './theme';

export function IconRing({ name, tone = 'accent' }: { name: IconName; tone?: Tone }) {
  return (
    <View style={styles.ring}>
      <Icon name={name} tone={tone} />
    </View>
  );
}

/**
 * The border's 1 is taken off the padding, so the ring adds exactly `space.sm` on each side.
 */
const styles = StyleSheet.create({
  ring: {
    padding: space.sm - 1,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: lines.accent,
    backgroundColor: surfaces.control,
  },
});
