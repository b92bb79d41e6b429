import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { NumberField } from '@/ui/NumberField';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import type { Stock, StockForm } from './createStock';

const UNIT_LABELS = { g: 'г', kg: 'кг', pcs: 'шт' };

interface QuantityFormProps {
  sheet: StockForm;
  isSaving: boolean;
  stock: Stock;
}

export function QuantityForm({ sheet, isSaving, stock }: QuantityFormProps) {
  const { mode, product, errorText } = sheet;
  const largeText = useLargeText();
  const half = !largeText && styles.half;
  return (
    <>
      {product && (
        <>
          <ListRow
            title={product.name}
            subtitle={mode === 'correct' ? 'Сколько продукта сейчас есть' : 'Количество для общего остатка'}
            actions={
              mode === 'add' && (
                <Button
                  variant="quiet"
                  compact
                  label="Изменить"
                  disabled={isSaving}
                  onPress={stock.dropProduct}
                  style={styles.change}
                />
              )
            }
          />
          <View style={[styles.amount, !largeText && styles.sideBySide]}>
            <NumberField
              autoFocus
              label="Количество"
              labelInside
              placeholder="0"
              readOnly={isSaving}
              value={sheet.quantityText}
              onChangeText={stock.setQuantityText}
              returnKeyType="done"
              onSubmitEditing={stock.saveInventory}
              style={half}
            />
            <View style={[half, styles.units]}>
              <Segmented
                label="Единица измерения"
                options={product.units.map((value) => ({ value, label: UNIT_LABELS[value] }))}
                selected={sheet.unit}
                disabled={isSaving}
                onPress={stock.setUnit}
              />
            </View>
          </View>
        </>
      )}
      {!!errorText && <Notice kind="error" text={errorText} />}
    </>
  );
}

const styles = StyleSheet.create({
  change: { alignSelf: 'center' },
  amount: { gap: space.sm },
  sideBySide: { flexDirection: 'row', alignItems: 'flex-start' },
  half: { flex: 1 },
  // Level with the middle of the field, which is a little taller and may have an objection under it.
  units: { paddingTop: space.xxs },
});
