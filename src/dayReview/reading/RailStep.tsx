import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { lines, radius, space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

interface RailStepProps {
  color: string;
  /** Nothing follows it, so no line leads on. */
  last: boolean;
  children: ReactNode;
}

/** One of several steps joined by a line. Large text needs the room of the line. */
export function RailStep({ color, last, children }: RailStepProps) {
  const largeText = useLargeText();
  return (
    <View style={styles.step}>
      {!largeText && (
        <View style={styles.rail}>
          <View style={[styles.dot, { backgroundColor: color }]} />
          {!last && <View testID="link" style={styles.link} />}
        </View>
      )}
      <View style={[styles.content, !last && styles.apart]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  step: { flexDirection: 'row', gap: space.md },
  rail: { alignItems: 'center', width: 10 },
  // Level with the middle of the label beside it.
  dot: { width: 10, height: 10, marginTop: 7, borderRadius: radius.pill },
  link: { flex: 1, width: 1, marginTop: 7, backgroundColor: lines.accent },
  content: { flex: 1, gap: space.xs },
  apart: { paddingBottom: space.xl },
});
