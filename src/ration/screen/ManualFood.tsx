import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Body } from '@/ui/Body';
import { NumberField } from '@/ui/NumberField';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useWhenOnlyOverlay } from '@/ui/useIsCovered';
import { useLargeText } from '@/ui/useLargeText';
import type { AddForm, FormReading, TypedField } from '../builder/addForm';
import type { RationActions } from '../builder/createRationBuilder';

const MACRO_FIELDS = [
  ['kcal', 'Ккал'],
  ['protein', 'Б'],
  ['fat', 'Ж'],
  ['carbs', 'У'],
] as const;

interface ManualFoodProps {
  form: AddForm;
  reading: FormReading;
  actions: RationActions;
  children: ReactNode;
}

export function ManualFood({ form, reading: { preset, grams }, actions, children }: ManualFoodProps) {
  const largeText = useLargeText();
  const chain = useFieldChain<TypedField>(
    ['name', 'amount', ...MACRO_FIELDS.map(([name]) => name)],
    actions.submitFood,
  );
  const field = (name: TypedField) => ({
    ...chain(name),
    value: form[name],
    onChangeText: (text: string) => actions.setField(name, text),
  });
  // An edit opens while the item's menu is still fading, which would undo an `autoFocus`.
  useWhenOnlyOverlay(() => form.editedItem && chain.focus('amount'));
  const isCounted = preset.mode === 'piece';

  return (
    <Body bottomInset={0}>
      <View style={[styles.row, largeText && styles.stacked]}>
        <TextField
          label="Название продукта"
          autoFocus={!form.editedItem}
          {...field('name')}
          style={!largeText && styles.name}
        />
        <NumberField
          label={isCounted ? 'введи шт' : 'введи г'}
          placeholder={isCounted ? '2' : '150'}
          {...field('amount')}
          style={!largeText && styles.quarter}
        />
      </View>
      <AppText variant="small" tone="muted">
        {isCounted
          ? `${preset.hint} · в расчёт пойдёт ${grams > 0 ? `${grams} г` : '—'}`
          : 'Вписывай КБЖУ из расчёта на 100 г.'}
      </AppText>
      <View style={styles.row}>
        {MACRO_FIELDS.map(([name, label]) => (
          <NumberField
            key={name}
            label={label}
            {...field(name)}
            style={largeText ? styles.half : styles.quarter}
          />
        ))}
      </View>
      {children}
    </Body>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: space.sm },
  stacked: { flexDirection: 'column', flexWrap: 'nowrap' },
  name: { flexGrow: 3, flexBasis: 2 * space.sm },
  quarter: { flex: 1 },
  half: { flexGrow: 1, flexBasis: '40%' },
});
