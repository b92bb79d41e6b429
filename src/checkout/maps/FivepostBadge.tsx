/*
 * Draws a small fixed label that is hidden from screen readers, since it only decorates the map it
 * lies on.
 */
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { AppText } from '@/ui/AppText';
import { radius, space, surfaces } from '@/ui/theme';

/** The carrier's name over its green arc, in the corner of its map. */
export const FivepostBadge = () => (
  <View aria-hidden style={styles.badge}>
    <AppText variant="smallStrong">5Post</AppText>
    <Svg width={36} height={6} viewBox="0 0 36 6">
      <Path d="M2 1.5Q18 7.5 34 1.5" fill="none" stroke="#3ecf73" strokeWidth={2.5} strokeLinecap="round" />
    </Svg>
  </View>
);

/**
 * Absolute, so the badge lies over its parent's corner and takes no room in the layout.
 */
const styles = StyleSheet.create({
  badge: {
    position: 'absolute',
    top: space.md,
    left: space.md,
    alignItems: 'center',
    paddingHorizontal: space.md,
    paddingVertical: space.sm,
    borderRadius: radius.control,
    backgroundColor: surfaces.raised,
  },
});
