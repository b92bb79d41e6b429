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
import { purchaseCounts } from './listLines';
import { SendingLine, Warnings } from './Notices';
import { ProductList } from './ProductList';
import { StockToolbar } from './StockToolbar';
import { SummaryCard } from './SummaryCard';
import { useShopping } from './useShopping';

export function ShoppingWeekScreen({ route }: { route: Record<string, unknown> }) {
  const shopping = useShopping(route);
  const state = useSyncExternalStore(shopping.list.subscribe, shopping.list.get);
  const [toolbarCover, setToolbarCover] = useState(0);
  const hasToolbar = state.context.isStockEditable && state.list !== null && !state.isLoading;

  return (
    <>
      <Screen scroll={false}>
        <ProductList shopping={shopping} state={state} coveredHeight={hasToolbar ? toolbarCover : 0}>
          <View style={styles.top}>
            <Heading week={weekRangeLabel(state.list)} />
            <SummaryCard {...purchaseCounts(state.list)}>
              <SendingLine notice={state.notice} />
            </SummaryCard>
            <Warnings
              list={shopping.list}
              notice={state.notice}
              refreshError={state.list ? state.loadError : ''}
            />
            <GroupPanel shopping={shopping} />
            <ListControls
              view={shopping.view}
              mode={state.context.hasActiveFamily ? state.mode : null}
              onSwitchMode={shopping.list.switchMode}
            />
          </View>
        </ProductList>
      </Screen>
      {/* Outside the screen, so that the keyboard covers it and leaves the room to what the search finds. */}
      {hasToolbar && (
        <StockToolbar
          shopping={shopping}
          isAwaitingAmounts={state.isAwaitingAmounts}
          onCover={setToolbarCover}
        />
      )}
      <Sheets shopping={shopping} />
    </>
  );
}

function Heading({ week }: { week: string }) {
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
  top: { gap: space.md, paddingTop: space.sm },
  wordmark: { minHeight: TOUCH_SIZE, justifyContent: 'center', paddingRight: space.md },
  spaced: { letterSpacing: 2 },
});
