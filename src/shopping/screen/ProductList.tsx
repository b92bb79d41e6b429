import { type ReactElement, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { List } from '@/ui/List';
import { lines, space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import type { Shopping } from '../createShopping';
import type { ListState } from '../list/listState';
import { ItemRow } from './ItemRow';
import { listLines } from './listLines';
import { NoProducts } from './NoProducts';
import { rowLook } from './rowLook';

interface ProductListProps {
  shopping: Shopping;
  state: ListState;
  /** Of what floats over the list's lower end. */
  coveredHeight: number;
  /** What scrolls along above the rows. */
  children: ReactElement;
}

export function ProductList({ shopping, state, coveredHeight, children }: ProductListProps) {
  const { list, view, edits } = shopping;
  const viewState = useSyncExternalStore(view.subscribe, view.get);
  const isEditing = useSyncExternalStore(
    edits.subscribe,
    () => edits.get().isBusy || edits.get().isLoadingCandidates,
  );
  const shown = listLines(state.list, viewState);

  function itemAt(id: string) {
    const line = shown.find((other) => other.id === id);
    return line?.kind === 'item' ? line.item : undefined;
  }
  const mark = useLatest((id: string) => {
    const item = itemAt(id);
    if (item) void shopping.togglePurchase(item);
  });
  const openActions = useLatest((id: string) => {
    const item = itemAt(id);
    if (item) void edits.openProductActions(item);
  });

  return (
    <List
      data={shown}
      keyExtractor={({ id }) => id}
      renderItem={({ item: line }) =>
        line.kind === 'title' ? (
          <GroupTitle title={line.title} />
        ) : (
          <ItemRow
            id={line.id}
            isFirst={line.isFirst}
            isLast={line.isLast}
            {...rowLook(line.item, { ...state, isEditing })}
            onMark={mark}
            onOpenActions={openActions}
          />
        )
      }
      // The summary and the controls take half of the first screen.
      initialNumToRender={8}
      windowSize={5}
      ItemSeparatorComponent={null}
      ListHeaderComponent={children}
      ListEmptyComponent={
        <NoProducts
          hasList={state.list !== null}
          isLoading={state.isLoading}
          loadError={state.loadError}
          onReload={() => void list.reload()}
        />
      }
      refresh={{ refreshing: state.isRefreshing, onRefresh: list.forceReload }}
      contentContainerStyle={{ paddingBottom: coveredHeight + space.xl }}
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
    paddingTop: space.lg + space.xs,
    paddingBottom: space.sm,
  },
  words: { flexShrink: 1 },
  rule: { flex: 1, height: 1, backgroundColor: lines.soft },
});
