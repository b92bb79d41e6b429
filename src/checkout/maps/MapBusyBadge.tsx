/*
 * Draws a small spinner pinned near the top edge of whatever it is laid over, centred or pushed to
 * the right, with its label given to screen readers alone.
 */
import { StyleSheet, View } from 'react-native';
import { Spinner } from '@/ui/Spinner';
import { space, surfaces } from '@/ui/theme';

/** Over the top of a map whose points are being loaded. */
export const MapBusyBadge = ({ label, place }: { label: string; place: 'middle' | 'right' }) => (
  <View style={[styles.line, place === 'right' && styles.right]}>
    <View role="status" aria-label={label} style={styles.badge}>
      <Spinner />
    </View>
  </View>
);

/**
 * The line spans the whole width, so alignItems alone places the badge, and taps pass through.
 */
const styles = StyleSheet.create({
  line: {
    position: 'absolute',
    top: space.md,
    left: space.md,
    right: space.md,
    alignItems: 'center',
    pointerEvents: 'none',
  },
  right: { alignItems: 'flex-end' },
  badge: { padding: space.sm, borderRadius: 18, backgroundColor: surfaces.raised },
});
