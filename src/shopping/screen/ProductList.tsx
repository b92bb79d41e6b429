import { type ReactElement, useMemo, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { List } from '@/ui/List';
import { lines, space } from '@/ui/theme';
import type { Shopping } from '../createShopping';
import { ItemRow } from './ItemRow';
import { NoProducts } from './NoProducts';
import { createShownList } from './shownList';
import { usePicked } from '../usePicked';

interface ProductListProps {
  shopping: Shopping;
  /** Of the toolbar, which lies over the list's lower end. */
  coveredHeight: number;
  /** What scrolls along above the rows. */
  children: ReactElement;
}

export function ProductList({ shopping, coveredHeight, children }: ProductListProps) {
  const { list, view } = shopping;
  const shown = useMemo(() => createShownList(shopping), [shopping]);
  const order = usePicked(shown, shown.order);
  const showsStock = useSyncExternalStore(view.subscribe, () => view.get().filter === 'all');
  const refreshing = useSyncExternalStore(list.subscribe, () => list.get().isRefreshing);

  return (
    <List
      data={order}
      keyExtractor={({ id }) => id}
      renderItem={({ item: line }) =>
        line.kind === 'title' ? (
          <GroupTitle title={line.title} />
        ) : (
          <ItemRow
            shown={shown}
            id={line.id}
            isFirst={line.isFirst}
            isLast={line.isLast}
            showsStock={showsStock}
          />
        )
      }
      // The summary and the controls take half of the first screen.
      initialNumToRender={9}
      windowSize={5}
      ItemSeparatorComponent={null}
      ListHeaderComponent={children}
      ListEmptyComponent={<NoProducts list={list} />}
      refresh={{ refreshing, onRefresh: list.forceReload }}
      contentContainerStyle={{ paddingBottom: coveredHeight + space.lg }}
    />
  );
}

function GroupTitle({ title }: { title: string }) {
  return (
    <View style={styles.title}>
      <AppText variant="eyebrow" tone="accentSoft" role="heading" aria-level={2} style={styles.words}>
        {title}
      </AppText>
      <View style={styles.rule} />
    </View>
  );
}

const styles = StyleSheet.create({
  title: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space.md,
    paddingHorizontal: space.xs,
    paddingTop: space.md,
    paddingBottom: space.sm,
  },
  words: { flexShrink: 1 },
  rule: { flex: 1, height: 1, backgroundColor: lines.soft },
});
