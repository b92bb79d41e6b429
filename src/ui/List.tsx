/*
 * Wraps `FlatList` with the app's defaults for spacing, dividers, taps and pull to refresh.
 */
import type { Ref } from 'react';
import { FlatList, type FlatListProps, StyleSheet } from 'react-native';
import { Divider } from './Divider';
import { PullToRefresh, type Refresh } from './PullToRefresh';
import { space } from './theme';

interface ListProps<Item> extends FlatListProps<Item> {
  /**
   * Required here, though `FlatList` leaves it optional, so that each caller decides what
   * identifies a row.
   */
  keyExtractor: (item: Item, index: number) => string;
  refresh?: Refresh;
  ref?: Ref<FlatList<Item>>;
}

/** Draws only the rows near the view. It scrolls by itself: give its screen or sheet `scroll={false}`. */
export function List<Item>({ refresh, contentContainerStyle, ...rest }: ListProps<Item>) {
  // `rest` comes last, so a caller can replace a default: `ItemSeparatorComponent={null}` removes
  // the dividers. `contentContainerStyle` is added to the padding instead of replacing it.
  return (
    <FlatList
      tabIndex={0}
      keyboardShouldPersistTaps="handled"
      initialNumToRender={14}
      windowSize={7}
      ItemSeparatorComponent={Divider}
      refreshControl={refresh && <PullToRefresh {...refresh} />}
      contentContainerStyle={[styles.content, contentContainerStyle]}
      {...rest}
    />
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: space.lg, paddingBottom: space.xl },
});
