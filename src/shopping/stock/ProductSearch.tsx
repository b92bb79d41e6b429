import { StyleSheet, View } from 'react-native';
import { readText } from '@/lib/read';
import { Body } from '@/ui/Body';
import { List } from '@/ui/List';
import { ListRow } from '@/ui/ListRow';
import { Notice } from '@/ui/Notice';
import { TextField } from '@/ui/TextField';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { NOTHING_FOUND } from './catalogSearch';
import type { Stock, StockForm } from './createStock';

function purchaseStateText(state: unknown) {
  if (state === 'dry') return 'сухой продукт';
  return state === 'raw' ? 'сырой продукт' : 'как продаётся';
}

export function ProductSearch({ sheet, stock }: { sheet: StockForm; stock: Stock }) {
  const { searchText, isSearching, errorText, results } = sheet;
  const largeText = useLargeText();
  return (
    <View style={styles.search}>
      <TextField
        autoFocus
        label="Название продукта"
        labelInside
        placeholder="Название продукта"
        icon={largeText ? undefined : 'magnify'}
        returnKeyType="search"
        autoCorrect={false}
        value={searchText}
        onChangeText={stock.setSearchText}
        onSubmitEditing={() => errorText && stock.setSearchText(searchText)}
        style={styles.field}
      />
      {isSearching || errorText ? (
        <Body bottomInset={0}>
          {isSearching ? (
            <Notice kind="busy" text="Ищу продукты для запаса" />
          ) : (
            <Notice kind={errorText === NOTHING_FOUND ? 'info' : 'error'} text={errorText} />
          )}
        </Body>
      ) : (
        <List
          aria-label="Найденные продукты"
          data={results}
          keyExtractor={(_, place) => String(place)}
          renderItem={({ item: food }) => (
            <ListRow
              title={readText(food.name)}
              subtitle={purchaseStateText(food.purchase_state)}
              onPress={() => stock.selectInventoryProduct(food)}
            />
          )}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  search: { flex: 1 },
  field: { paddingHorizontal: space.lg, paddingVertical: space.xs },
});
