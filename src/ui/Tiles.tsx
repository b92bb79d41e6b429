import { StyleSheet, View, type ViewProps } from 'react-native';
import { Tappable, type TappableProps } from './Tappable';
import { lines, radius, space, surfaces } from './theme';
import { useLargeText } from './useLargeText';

/** Two in a row, an odd last one as wide as both; with large text one under the other. */
export function Tiles(props: ViewProps) {
  return <View style={styles.tiles} {...props} />;
}

const useTileStyle = () => [styles.tile, useLargeText() ? styles.whole : styles.half];

export function Tile({ style, ...rest }: ViewProps) {
  return <View style={[useTileStyle(), style]} {...rest} />;
}

export function TileButton({ style, ...rest }: TappableProps) {
  return <Pressed style={[useTileStyle(), style]} {...rest} />;
}

/** Larger than a button, so it gives way less when it is pressed. */
export function Pressed(props: TappableProps) {
  return <Tappable pressedStyle={styles.pressed} {...props} />;
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  tile: {
    flexGrow: 1,
    justifyContent: 'flex-start',
    gap: space.xs,
    padding: space.md,
    borderRadius: radius.row,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  // With the gap, three don't fit into a row.
  half: { flexBasis: '40%' },
  whole: { flexBasis: '100%' },
  pressed: { opacity: 0.78, transform: [{ scale: 0.992 }] },
});
