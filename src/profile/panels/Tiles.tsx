import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';

type Tile = { value: string | number; disabled?: boolean };

interface TilesProps<Option extends Tile> {
  /** Spoken name of the whole choice. */
  label: string;
  options: readonly Option[];
  /** One value, or a list when several may be chosen. */
  selected: Tile['value'] | Tile['value'][];
  /** At the usual text size. Tiles share a line as long as each keeps this much. */
  minWidth: number;
  onPress: (value: Option['value']) => void;
  children: (option: Option, tone: 'accent' | 'soft') => ReactNode;
}

export function Tiles<Option extends Tile>({
  label,
  options,
  selected,
  minWidth,
  onPress,
  children,
}: TilesProps<Option>) {
  const flexBasis = minWidth * useTextScale();
  const several = Array.isArray(selected);
  return (
    <View role={several ? 'group' : 'radiogroup'} aria-label={label} style={styles.tiles}>
      {options.map((option) => {
        const checked = [selected].flat().includes(option.value);
        return (
          <Tappable
            key={option.value}
            role={several ? 'checkbox' : 'radio'}
            disabled={option.disabled}
            aria-checked={checked}
            onPress={() => onPress(option.value)}
            style={[styles.tile, { flexBasis }, checked && selectedLook]}
          >
            {children(option, checked ? 'accent' : 'soft')}
          </Tappable>
        );
      })}
      {/* Without it, the last line of an odd number would have wider tiles than the others. */}
      {options.length % 2 === 1 && <View style={[styles.filler, { flexBasis }]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  filler: { flexGrow: 1 },
  tile: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    paddingHorizontal: space.sm,
    paddingVertical: space.md,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
});
