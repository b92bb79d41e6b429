/*
 * Shows options as wrapping chips, for choosing either one or several. The shape of `selected`
 * sets the mode, which gives the roles, the icons and the way a chip is found checked. A press
 * only reports the chip's value; the parent works out the new selection and passes it back.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { Icon } from './Icon';
import type { Option } from './Segmented';
import { Tappable } from './Tappable';
import { lines, radius, selectedLook, space, surfaces } from './theme';

interface ChipsProps<Value> {
  /** Spoken name of the whole choice. */
  label: string;
  /** `spoken` in place of a label that says too little by itself. */
  options: readonly (Option<Value> & { spoken?: string })[];
  /** One value, or a list when several may be chosen. */
  selected: Value | null | readonly Value[];
  /**
   * Called for a chip that is already checked too, so with a list the parent decides whether to
   * add or remove the value.
   */
  onPress: (value: Value) => void;
  disabled?: boolean;
}

export function Chips<Value extends string | number>({
  label,
  options,
  selected,
  onPress,
  disabled,
}: ChipsProps<Value>) {
  // An empty list still means several may be chosen, while null means a single choice not made
  // yet.
  const several = Array.isArray(selected);
  return (
    <View role={several ? 'group' : 'radiogroup'} aria-label={label} style={styles.chips}>
      {options.map((option) => (
        <Chip
          key={option.value}
          value={option.value}
          label={option.label}
          spoken={option.spoken}
          several={several}
          checked={several ? selected.includes(option.value) : selected === option.value}
          disabled={disabled}
          onPress={onPress}
        />
      ))}
    </View>
  );
}

/**
 * Takes the value and the shared handler separately, so the list needn't create a new function for
 * each chip.
 */
interface ChipProps<Value> extends Pick<ChipsProps<Value>, 'onPress' | 'disabled'> {
  value: Value;
  label: string;
  spoken?: string;
  several: boolean;
  checked: boolean;
}

/** A component of its own, so that a choice redraws only the chips that it changes. */
function Chip<Value>({ value, label, spoken, several, checked, disabled, onPress }: ChipProps<Value>) {
  // Without `spoken` no label is set, and the visible text is left to name the chip. The icon
  // appears only where several may be chosen; a single choice shows by its colours alone.
  return (
    <Tappable
      role={several ? 'checkbox' : 'radio'}
      aria-checked={checked}
      aria-label={spoken}
      disabled={disabled}
      onPress={() => onPress(value)}
      style={styles.touchArea}
    >
      <View style={[styles.chip, checked && selectedLook]}>
        {several && <Icon name={checked ? 'check' : 'plus'} size={16} tone={checked ? 'accent' : 'muted'} />}
        <AppText variant="smallStrong" tone={checked ? 'accent' : 'soft'} style={styles.label}>
          {label}
        </AppText>
      </View>
    </Tappable>
  );
}

/**
 * The row sets a gap between columns only. Space between lines comes from the padding of
 * `touchArea`, which belongs to the pressable, so a tap just above or below the visible chip still
 * counts.
 */
const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', columnGap: space.sm },
  touchArea: { maxWidth: '100%', paddingVertical: space.xs },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    minHeight: 40,
    paddingHorizontal: 14,
    paddingVertical: space.xs,
    borderRadius: radius.panel,
    borderWidth: 1,
    borderColor: lines.soft,
    backgroundColor: surfaces.control,
  },
  label: { flexShrink: 1 },
});
