import { useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { goBack } from '@/ui/goBack';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { AllocationSheet } from '../allocation/AllocationSheet';
import type { Shopping } from '../createShopping';
import { ProductSheets } from '../edits/ProductSheets';
import { GroupPanel } from '../group/GroupPanel';
import { weekRangeLabel } from '../rowTexts';
import { StockSheet } from '../stock/StockSheet';
import { ListControls } from './ListControls';
import { ListStatus } from './ListStatus';
import { ProductList } from './ProductList';
import { StockToolbar } from './StockToolbar';
import { SummaryCard } from './SummaryCard';
import { useShopping } from './useShopping';

/** Each piece follows the list by itself, so that a tick redraws only those that it changes. */
export function ShoppingWeekScreen({ route }: { route: Record<string, unknown> }) {
  const shopping = useShopping(route);
  const { list } = shopping;
  // The most that the dock has covered: giving room back would move the last rows.
  const [coveredHeight, setCoveredHeight] = useState(0);
  const hasToolbar = useSyncExternalStore(list.subscribe, () => {
    const state = list.get();
    return state.context.isStockEditable && state.list !== null && !state.isLoading;
  });

  return (
    <>
      <Screen scroll={false}>
        <ProductList shopping={shopping} coveredHeight={coveredHeight}>
          <View style={styles.top}>
            <Heading list={list} />
            <SummaryCard list={list} />
            <ListStatus list={list} />
            <GroupPanel shopping={shopping} />
            <ListControls shopping={shopping} />
          </View>
        </ProductList>
      </Screen>
      {/* Outside the screen, so that the keyboard covers it and leaves the room to what the search finds. */}
      <View
        style={styles.dock}
        onLayout={({ nativeEvent }) => setCoveredHeight(Math.max(coveredHeight, nativeEvent.layout.height))}
      >
        {hasToolbar && <StockToolbar shopping={shopping} />}
      </View>
      <Sheets shopping={shopping} />
    </>
  );
}

function Heading({ list }: Pick<Shopping, 'list'>) {
  const week = useSyncExternalStore(list.subscribe, () => weekRangeLabel(list.get().list));
  const wordmark = !useLargeText() && (
    <View aria-hidden style={styles.wordmark}>
      <AppText variant="smallStrong" tone="accent" style={styles.spaced}>
        Velmo
      </AppText>
    </View>
  );
  return (
    <ScreenHeader
      title="Недельная закупка"
      subtitle={week}
      onBack={() => goBack('/plan')}
      action={wordmark}
    />
  );
}

function Sheets({ shopping }: { shopping: Shopping }) {
  return (
    <>
      <ProductSheets shopping={shopping} />
      <StockSheet shopping={shopping} />
      <AllocationSheet shopping={shopping} />
    </>
  );
}

const styles = StyleSheet.create({
  top: { gap: space.sm, paddingTop: space.xs },
  dock: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  wordmark: { minHeight: TOUCH_SIZE, justifyContent: 'center', paddingRight: space.md },
  spaced: { letterSpacing: 2 },
});
