import { StyleSheet, View } from 'react-native';
import { readText } from '@/lib/read';
import { FoodSearchList } from '@/ui/FoodSearchList';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { SearchField } from '@/ui/SearchField';
import { space } from '@/ui/theme';
import { NOTHING_FOUND } from './catalogSearch';
import type { Stock, StockForm } from './createStock';

function purchaseStateText(state: unknown) {
  if (state === 'dry') return 'сухой продукт';
  return state === 'raw' ? 'сырой продукт' : 'как продаётся';
}

export function ProductSearch({ sheet, stock }: { sheet: StockForm; stock: Stock }) {
  const { searchText, isSearching, errorText, results } = sheet;
  const isFruitless = errorText === NOTHING_FOUND;
  return (
    <View style={styles.search}>
      <SearchField
        autoFocus
        label="Название продукта"
        value={searchText}
        onChangeText={stock.setSearchText}
        onSubmitEditing={() => errorText && stock.setSearchText(searchText)}
        style={styles.field}
      />
      <FoodSearchList
        isSearching={isSearching}
        searchingText="Ищу продукты для запаса"
        errorText={isFruitless ? '' : errorText}
        lines={results}
        renderFood={(food) => (
          <ListRow
            title={readText(food.name)}
            subtitle={purchaseStateText(food.purchase_state)}
            onPress={() => stock.selectInventoryProduct(food)}
          />
        )}
        empty={isFruitless && <Notice text={NOTHING_FOUND} />}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  search: { flex: 1 },
  field: { paddingHorizontal: space.lg, paddingVertical: space.xs },
});
