import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon } from '@/ui/Icon';
import { Tappable, type TappableProps } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface PhotoCardProps extends Pick<TappableProps, 'onPress' | 'disabled' | 'aria-label'> {
  title: string;
  hint?: string;
  /** The address of the member's photo; it is marked as done. */
  photo?: string;
  /** Stands in for a missing photo. */
  children: ReactNode;
}

/** One side of the body. Two stand side by side in `PhotoPair`. */
export function PhotoCard({ title, hint, photo, children, ...press }: PhotoCardProps) {
  const largeText = useLargeText();
  return (
    <Tappable style={[styles.card, !!photo && styles.done]} {...press}>
      {photo ? <Image aria-hidden source={{ uri: photo }} style={styles.photo} /> : children}
      <View style={styles.words}>
        <View style={styles.title}>
          {!!photo && !largeText && <Icon name="check-circle" size={16} tone="success" />}
          <AppText variant="smallStrong" style={styles.name}>
            {title}
          </AppText>
        </View>
        {!!hint && (
          <AppText variant="meta" tone="muted">
            {hint}
          </AppText>
        )}
      </View>
    </Tappable>
  );
}

export function PhotoPair({ children }: { children: ReactNode }) {
  return <View style={styles.pair}>{children}</View>;
}

const styles = StyleSheet.create({
  pair: { flexDirection: 'row', gap: space.md },
  card: {
    flex: 1,
    justifyContent: 'flex-start',
    overflow: 'hidden',
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  // What is there stays bright, also where it can't be changed any more.
  done: { borderColor: tones.success, opacity: 1 },
  photo: { width: '100%', aspectRatio: 2 / 3 },
  words: { gap: space.xxs, padding: space.md },
  title: { flexDirection: 'row', alignItems: 'center', gap: space.xs },
  name: { flexShrink: 1 },
});
