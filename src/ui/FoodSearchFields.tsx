/*
 * Lays a search field and an amount field side by side, the search taking the width that the
 * amount leaves. It keeps no state: the search text and the amount's props come from the caller.
 */
import type { ComponentProps } from 'react';
import { StyleSheet, View } from 'react-native';
import { NumberField } from './NumberField';
import { SearchField } from './SearchField';
import { useTextScale } from './textScale';
import { space } from './theme';

interface FoodSearchFieldsProps {
  searchText: string;
  onChangeSearch: (text: string) => void;
  /** How much of the food is added. */
  amount: ComponentProps<typeof NumberField>;
}

/** What stands over a `FoodSearchList`. */
export function FoodSearchFields({ searchText, onChangeSearch, amount }: FoodSearchFieldsProps) {
  // Only part of the width grows with the text: 92 at scale 1, 120 at scale 2. `amount` is spread
  // last, so a `style` in it would replace this width.
  const amountWidth = 64 + 28 * useTextScale();
  return (
    <View style={styles.fields}>
      <SearchField
        autoFocus
        label="Найти продукт"
        value={searchText}
        onChangeText={onChangeSearch}
        style={styles.search}
      />
      <NumberField labelInside enterKeyHint="done" style={{ width: amountWidth }} {...amount} />
    </View>
  );
}

const styles = StyleSheet.create({
  fields: { flexDirection: 'row', gap: space.sm },
  search: { flex: 1 },
});
