/*
 * Lists texts under one another, each behind a small dot of the given colour.
 */
import { StyleSheet, View } from 'react-native';
import { useTextScale } from '@/ui/textScale';
import { radius, space } from '@/ui/theme';
import { Prose } from './Prose';

export function BulletList({ items, color }: { items: string[]; color: string }) {
  // Half of a 25-high line, scaled with the text. Less the dot's radius of 3, the dot starts at
  // 9.5 at scale 1 and at 17 at 1.6, so its centre stays on the middle of the first line.
  const middleOfFirstLine = 12.5 * useTextScale();
  return (
    <View style={styles.list}>
      {items.map((item, index) => (
        <View key={index} style={styles.entry}>
          <View style={[styles.dot, { marginTop: middleOfFirstLine - 3, backgroundColor: color }]} />
          <Prose style={styles.text}>{item}</Prose>
        </View>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { gap: space.sm },
  entry: { flexDirection: 'row', gap: space.md },
  dot: { width: 6, height: 6, borderRadius: radius.pill },
  text: { flex: 1 },
});
