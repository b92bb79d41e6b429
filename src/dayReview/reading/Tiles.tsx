import { StyleSheet, View, type ViewProps } from 'react-native';
import { lines, radius, space, surfaces } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** Two in a row, an odd last one as wide as both; with large text one under the other. */
export function Tiles(props: ViewProps) {
  return <View style={styles.tiles} {...props} />;
}

export function Tile({ style, ...rest }: ViewProps) {
  const largeText = useLargeText();
  return <View style={[styles.tile, largeText ? styles.whole : styles.half, style]} {...rest} />;
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  tile: {
    flexGrow: 1,
    gap: space.xs,
    padding: space.md,
    borderWidth: 1,
    borderRadius: radius.row,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  half: { flexBasis: '40%' },
  whole: { flexBasis: '100%' },
});
