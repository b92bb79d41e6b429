/*
 * Draws the sheet in which a food is added or edited. It holds no state of its own: texts, the
 * open flag, the saving flag and the error come from the form store, and each keystroke goes back
 * through its change method. Whether a food is being edited decides the title, the button's words,
 * the initial focus and whether there is a cancel button.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { ButtonRow } from '@/ui/ButtonRow';
import { Notice } from '@/ui/Notice';
import { MacroFields } from '@/ui/MacroFields';
import { NumberField } from '@/ui/NumberField';
import { Segmented } from '@/ui/Segmented';
import { Sheet } from '@/ui/Sheet';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useFieldChain } from '@/ui/useFieldChain';
import { useLargeText } from '@/ui/useLargeText';
import { MACRO_NAMES } from '../macroTexts';
import { useStore } from '../useStore';
import type { FoodForm } from './createFoodForm';
import { unitLabel } from './libraryText';

/**
 * The literal types are kept so that a pressed option can go to the form as a unit without a cast.
 */
const UNITS = (['g', 'ml', 'pcs'] as const).map((value) => ({ value, label: unitLabel(value) }));

export function FoodFormSheet({ form }: { form: FoodForm }) {
  const typed = useStore(form);
  const { edited, foodSaving, errorText } = typed;
  // Large text stacks the portion above its unit and drops the cancel button; the sheet can still
  // be closed by its own control.
  const largeText = useLargeText();
  // The names stand in the order of the fields on the sheet, and each field asks for its props by
  // the same name. A new field needs its name here, in its place.
  const field = useFieldChain(['title', 'brand', 'amount', ...MACRO_NAMES], form.submit);
  const saveLabel = edited ? 'Сохранить' : 'Добавить';

  return (
    <Sheet
      open={typed.isOpen}
      title={edited ? 'Редактировать продукт' : 'Новый продукт'}
      closeDisabled={foodSaving}
      onClose={form.close}
      footer={
        <>
          {!!errorText && <Notice kind="error" text={errorText} />}
          <ButtonRow>
            {edited && !largeText && (
              <Button variant="secondary" label="Отмена" disabled={foodSaving} onPress={form.close} />
            )}
            <Button label={foodSaving ? 'Сохраняю...' : saveLabel} busy={foodSaving} onPress={form.submit} />
          </ButtonRow>
        </>
      }
    >
      <TextField
        label="Название"
        labelInside
        placeholder="Название: колбаса докторская, батончик..."
        autoFocus={!edited}
        value={typed.titleText}
        onChangeText={(titleText) => form.change({ titleText })}
        {...field('title')}
      />
      <TextField
        label="Бренд или пометка"
        labelInside
        placeholder="Бренд или пометка, если нужно"
        value={typed.brandText}
        onChangeText={(brandText) => form.change({ brandText })}
        {...field('brand')}
      />
      <View style={[styles.portion, !largeText && styles.sideBySide]}>
        <NumberField
          label="Порция"
          labelInside
          value={typed.amountText}
          onChangeText={(amountText) => form.change({ amountText })}
          style={!largeText && styles.half}
          {...field('amount')}
        />
        <View style={!largeText && styles.half}>
          <Segmented
            label="Единица порции"
            options={UNITS}
            selected={typed.unit}
            onPress={(unit) => form.change({ unit })}
          />
        </View>
      </View>
      <AppText variant="small" tone="muted">
        КБЖУ указываем на 100 г или 100 мл. Для штук тоже пока считаем через 100 г.
      </AppText>
      <MacroFields
        labelInside
        field={(name) => ({
          value: typed.macroTexts[name],
          // A change replaces macroTexts as a whole, so the other macros are copied along. They
          // are read from the store and not from this render, so two changes before the next
          // render don't undo each other.
          onChangeText: (text) => form.change({ macroTexts: { ...form.get().macroTexts, [name]: text } }),
          ...field(name),
        })}
      />
    </Sheet>
  );
}

/**
 * Without the zero minWidth, wide content could keep a half from shrinking to its share of the
 * row.
 */
const styles = StyleSheet.create({
  portion: { gap: space.sm },
  sideBySide: { flexDirection: 'row', alignItems: 'flex-start' },
  half: { flex: 1, minWidth: 0 },
});
