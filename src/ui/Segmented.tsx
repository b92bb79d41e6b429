import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Tappable } from './Tappable';
import { lines, radius, selectedLook, space, surfaces } from './theme';
import { useLargeText } from './useLargeText';

export interface Option<Value> {
  value: Value;
  label: string;
}

interface SegmentedProps<Value> {
  /** Spoken name of the whole switch. */
  label: string;
  options: readonly Option<Value>[];
  selected: Value | null;
  /** Also called for the option that is selected already. */
  onPress: (value: Value) => void;
  disabled?: boolean;
  /** Each view as wide as its name needs, and an outline round them, for a switch that shares its line. */
  snug?: boolean;
  /** For a switch whose views are parts of the page. */
  tabs?: boolean;
}

/** Two to five views of one thing, in equal widths; with large text in as many rows as they need. */
export function Segmented<Value extends string | number>({
  label,
  options,
  selected,
  onPress,
  disabled,
  snug,
  tabs,
}: SegmentedProps<Value>) {
  const largeText = useLargeText();
  const variant = options.length > 4 ? 'meta' : 'smallStrong';
  const width = snug ? styles.snug : styles.equal;
  return (
    <View role={tabs ? 'tablist' : 'radiogroup'} aria-label={label} style={styles.track}>
      {snug && <View style={styles.outline} />}
      {options.map((option) => {
        const checked = option.value === selected;
        return (
          <Tappable
            key={option.value}
            role={tabs ? 'tab' : 'radio'}
            {...(tabs ? { 'aria-selected': checked } : { 'aria-checked': checked })}
            disabled={disabled}
            onPress={() => onPress(option.value)}
            style={[styles.segment, largeText ? styles.roomy : width, checked && selectedLook]}
            pressedStyle={styles.pressed}
          >
            <AppText variant={variant} tone={checked ? 'accent' : 'muted'} centered>
              {option.label}
            </AppText>
          </Tappable>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  track: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    borderRadius: radius.control,
    backgroundColor: surfaces.control,
  },
  outline: {
    ...StyleSheet.absoluteFill,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: lines.control,
  },
  segment: {
    flexGrow: 1,
    paddingVertical: space.xs,
    borderRadius: radius.control,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  equal: { flexBasis: 0, paddingHorizontal: space.xxs },
  snug: { paddingHorizontal: 6 },
  roomy: { maxWidth: '100%', paddingHorizontal: space.md },
  pressed: { backgroundColor: surfaces.selected },
});
