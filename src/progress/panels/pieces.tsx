/** What the overview and the panels are both laid out with. */
import type { ReactNode } from 'react';
import { StyleSheet, View, type ViewProps } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Icon, type IconName } from '@/ui/Icon';
import { Tappable, type TappableProps } from '@/ui/Tappable';
import { lines, radius, space, surfaces, tones, withOpacity } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';

/** Two in a row, an odd last one as wide as both; with large text one under the other. */
export function Tiles({ children }: { children: ReactNode }) {
  return <View style={styles.tiles}>{children}</View>;
}

export function Tile({ style, ...rest }: ViewProps) {
  const largeText = useLargeText();
  return <View style={[styles.tile, largeText ? styles.whole : styles.half, style]} {...rest} />;
}

export function TileButton({ style, ...rest }: TappableProps) {
  const largeText = useLargeText();
  return <Pressed style={[styles.tile, largeText ? styles.whole : styles.half, style]} {...rest} />;
}

/** Larger than a button, so it gives way less when it is pressed. */
export function Pressed(props: TappableProps) {
  return <Tappable pressedStyle={styles.pressed} {...props} />;
}

/** A short fact in a frame of its colour. */
export function Pill({ text, icon, color = tones.soft }: { text: string; icon?: IconName; color?: string }) {
  return (
    <View style={[styles.pill, { borderColor: withOpacity(color, 0.45) }]}>
      {icon && <Icon name={icon} size={14} color={color} />}
      <AppText variant="meta" color={color} style={styles.pillText}>
        {text}
      </AppText>
    </View>
  );
}

export function Pills({ children }: { children: ReactNode }) {
  return <View style={styles.pills}>{children}</View>;
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.md },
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
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    // Two letters stand in as wide a frame as a dash.
    minWidth: 42,
    maxWidth: '100%',
    paddingHorizontal: 10,
    paddingVertical: 3,
    borderWidth: 1,
    borderRadius: radius.row,
  },
  pillText: { flexShrink: 1 },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  pressed: { opacity: 0.78, transform: [{ scale: 0.992 }] },
});
