import { useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { IconButton } from '@/ui/IconButton';
import { Sheet } from '@/ui/Sheet';
import { space } from '@/ui/theme';
import { ProductSearch } from './ProductSearch';
import type { Stock, StockForm } from './createStock';
import { QuantityForm } from './QuantityForm';
import { readGrams } from './stockProduct';

const TITLES = { add: 'Добавить продукт', correct: 'Изменить остаток', restock: 'Пополнить запас' };

export function StockSheet({ shopping: { stock } }: { shopping: { stock: Stock } }) {
  const { sheet, isSaving } = useSyncExternalStore(stock.subscribe, stock.get);
  const isChoosing = sheet?.mode === 'add' && !sheet.product;
  return (
    <Sheet
      open={sheet !== null}
      tall={isChoosing}
      scroll={!isChoosing}
      eyebrow="Запас на неделю"
      title={TITLES[sheet?.mode ?? 'add']}
      closeDisabled={isSaving}
      onClose={stock.closeInventorySheet}
      footer={sheet && <Footer sheet={sheet} isSaving={isSaving} stock={stock} />}
    >
      {sheet &&
        (isChoosing ? (
          <ProductSearch sheet={sheet} stock={stock} />
        ) : (
          <QuantityForm sheet={sheet} isSaving={isSaving} stock={stock} />
        ))}
    </Sheet>
  );
}

function Footer({ sheet, isSaving, stock }: { sheet: StockForm; isSaving: boolean; stock: Stock }) {
  const { item, mode, product } = sheet;
  return (
    <View style={styles.footer}>
      {item && (readGrams(item.inventory_purchased_grams) > 0 || !!item.manual_stock) && (
        <IconButton
          icon="trash-can-outline"
          tone="danger"
          label="Удалить из запаса"
          disabled={isSaving}
          onPress={() => stock.confirmInventoryRemoval(item)}
        />
      )}
      <Button
        label={mode === 'correct' ? 'Сохранить остаток' : 'Добавить в запас'}
        disabled={!product}
        busy={isSaving}
        onPress={stock.saveInventory}
        style={styles.apply}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  // Wide, so that a thumb that misses the button doesn't land on the bin.
  footer: { flexDirection: 'row', alignItems: 'center', gap: space.xl },
  apply: { flex: 1 },
});
