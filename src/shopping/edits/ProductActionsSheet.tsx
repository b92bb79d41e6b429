/*
 * Offers what can be done with one row of the list and hands the choice to `chooseAction`, which
 * closes this sheet and starts the next step. The sheet is open exactly as long as `item` is not
 * null. Correcting the stock is on offer for each row, the other actions depend on where the
 * product comes from.
 */
import { View } from 'react-native';
import { firstText, readList } from '@/lib/read';
import type { ShoppingItem } from '@/lib/shopping/shoppingWeek';
import { Divider } from '@/ui/Divider';
import { ListRow } from '@/ui/ListRow';
import { Sheet } from '@/ui/Sheet';
import { hasSupplyHint } from '../rowTexts';
import type { ProductEdits } from './createProductEdits';

export function ProductActionsSheet({ item, edits }: { item: ShoppingItem | null; edits: ProductEdits }) {
  // Sources are the planned meals behind a row. With them the last action removes the product from
  // the plan; without them it sets the stock to zero, and no replacement is offered.
  const isPlanned = readList(item?.sources).length > 0;
  return (
    <Sheet
      open={item !== null}
      eyebrow="Действия с продуктом"
      title={firstText(item?.name, 'Продукт')}
      onClose={edits.closeProductActions}
    >
      <View>
        {item && isPlanned && !hasSupplyHint(item) && (
          <ListRow
            icon="swap-horizontal"
            title="Заменить продукт"
            subtitle="Выбрать другой продукт для рациона"
            onPress={() => edits.chooseAction('replace')}
          />
        )}
        <ListRow
          icon="fridge-outline"
          title="Изменить остаток"
          subtitle="Указать, сколько продукта сейчас есть"
          onPress={() => edits.chooseAction('correctStock')}
        />
      </View>
      <Divider />
      <View>
        <ListRow
          icon="trash-can-outline"
          iconTone="danger"
          title={isPlanned ? 'Удалить продукт' : 'Удалить из запаса'}
          subtitle={isPlanned ? 'Убрать из неподтверждённого рациона' : 'Обнулить доступный остаток'}
          onPress={() => edits.chooseAction(isPlanned ? 'remove' : 'zeroStock')}
        />
      </View>
    </Sheet>
  );
}
