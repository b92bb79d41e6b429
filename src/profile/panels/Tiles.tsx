import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Tappable } from '@/ui/Tappable';
import { useTextScale } from '@/ui/textScale';
import { lines, radius, selectedLook, space, surfaces } from '@/ui/theme';

interface TilesProps<Option extends { value: string | number }> {
  /** Spoken name of the whole choice. */
  label: string;
  options: readonly Option[];
  selected: string | number;
  /** At the usual text size. Tiles share a line as long as each keeps this much. */
  minWidth: number;
  onPress: (value: Option['value']) => void;
  children: (option: Option, tone: 'accent' | 'soft') => ReactNode;
}

export function Tiles<Option extends { value: string | number }>({
  label,
  options,
  selected,
  minWidth,
  onPress,
  children,
}: TilesProps<Option>) {
  const flexBasis = minWidth * useTextScale();
  return (
    <View role="radiogroup" aria-label={label} style={styles.tiles}>
      {options.map((option) => {
        const checked = option.value === selected;
        return (
          <Tappable
            key={option.value}
            role="radio"
            aria-checked={checked}
            onPress={() => onPress(option.value)}
            style={[styles.tile, { flexBasis }, checked && selectedLook]}
          >
            {children(option, checked ? 'accent' : 'soft')}
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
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
