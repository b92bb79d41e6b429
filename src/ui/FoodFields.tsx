import { StyleSheet, View } from 'react-native';
import { AppText } from './AppText';
import { MacroFields, type TypedFieldProps } from './MacroFields';
import { NumberField } from './NumberField';
import { TextField } from './TextField';
import { space } from './theme';
import { useLargeText } from './useLargeText';

type LabelledFieldProps = TypedFieldProps & { label: string };

interface FoodFieldsProps {
  name: LabelledFieldProps;
  amount: LabelledFieldProps;
  hint: string;
  macro: Parameters<typeof MacroFields>[0]['field'];
}

/** A food typed in by hand: its name beside its amount, and under them its values per 100 g. */
export function FoodFields({ name, amount, hint, macro }: FoodFieldsProps) {
  const largeText = useLargeText();
  return (
    <>
      <View style={largeText ? styles.stacked : styles.row}>
        <TextField {...name} style={!largeText && styles.name} />
        <NumberField {...amount} style={!largeText && styles.amount} />
      </View>
      <AppText variant="small" tone="muted">
        {hint}
      </AppText>
      <MacroFields field={macro} />
    </>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space.sm },
  stacked: { gap: space.sm },
  // With the gap as its basis it is as wide as three of the four fields below.
  name: { flexGrow: 3, flexBasis: 2 * space.sm },
  amount: { flex: 1, minWidth: 0 },
});
