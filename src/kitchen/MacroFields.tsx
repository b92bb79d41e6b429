/*
 * Draws an editable field for each macro name and reports every edit as a change of that one name,
 * keeping no state itself. The owner holds the texts and has to merge the change into them.
 */
import { StyleSheet, View } from 'react-native';
import type { Macros } from '@/lib/nutrition/per100';
import { NumberField } from '@/ui/NumberField';
import type { TextFieldProps } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { MACRO_NAMES, type MacroTexts } from './macroTexts';

const LABELS = { kcal: 'Ккал', protein: 'Б', fat: 'Ж', carbs: 'У' };

interface MacroFieldsProps {
  texts: MacroTexts;
  onChange: (change: Partial<MacroTexts>) => void;
  /**
   * Extras for one field, spread last, so they can replace the label or the style. The value and
   * its handler are left out of the type, to stay with this component.
   */
  field: (name: keyof Macros) => Omit<Partial<TextFieldProps>, 'value' | 'onChangeText'>;
}

/** The values per 100 g in one line, or in two with large text. */
export function MacroFields({ texts, onChange, field }: MacroFieldsProps) {
  const largeText = useLargeText();
  return (
    <View style={styles.fields}>
      {MACRO_NAMES.map((name) => (
        <NumberField
          key={name}
          label={LABELS[name]}
          labelInside
          value={texts[name]}
          onChangeText={(text) => onChange({ [name]: text })}
          style={largeText ? styles.half : styles.quarter}
          {...field(name)}
        />
      ))}
    </View>
  );
}

/**
 * At a basis of 40% two fields fit on a line and a third would need 120%, so it wraps; growing
 * then fills the line.
 */
const styles = StyleSheet.create({
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  quarter: { flex: 1, minWidth: 0 },
  half: { flexGrow: 1, flexBasis: '40%', minWidth: 0 },
});
