/*
 * Draws the four number fields for calories, protein, fat and carbohydrates. The caller's `field`
 * is asked for the props of each by name on every render, so the typed texts and their handlers
 * live with the caller.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { NumberField } from './NumberField';
import type { TextFieldProps } from './TextField';
import { space } from './theme';
import { useLargeText } from './useLargeText';

/**
 * The order here is the order on screen. `as const` keeps the names literal, so that they fit
 * `keyof Macros`.
 */
const LABELS = [
  ['kcal', 'Ккал'],
  ['protein', 'Б'],
  ['fat', 'Ж'],
  ['carbs', 'У'],
] as const;

/**
 * Without `style`, since these props are spread over the field's own and would undo its width.
 */
export interface TypedFieldProps extends Omit<Partial<TextFieldProps>, 'style'> {
  value: string;
  onChangeText: (text: string) => void;
}

interface MacroFieldsProps {
  labelInside?: boolean;
  field: (name: keyof Macros) => TypedFieldProps;
}

/** The values per 100 g in one line, or in two with large text. */
export function MacroFields({ labelInside, field }: MacroFieldsProps) {
  const largeText = useLargeText();
  return (
    <View style={styles.fields}>
      {LABELS.map(([name, label]) => (
        <NumberField
          key={name}
          label={label}
          labelInside={labelInside}
          style={largeText ? styles.half : styles.quarter}
          {...field(name)}
        />
      ))}
    </View>
  );
}

/**
 * Quarters start from no width and share one line. Halves start at 40%, so two fit beside the gap
 * and a third wraps; at 50% the gap would push each onto a line of its own.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  quarter: { flex: 1, minWidth: 0 },
  half: { flexGrow: 1, flexBasis: '40%', minWidth: 0 },
});
