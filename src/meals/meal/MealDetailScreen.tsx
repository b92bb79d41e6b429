/*
 * Shows one meal taken apart: a summary, its nutrients, its products and what each contributes.
 * The route is read into an address, useMealDetail turns that into products, insights and a load
 * state, and mealMetrics derives the figures that the cards share. Products and load state are
 * separate, so a reload or its failure is told beside the products already shown. Editing leads
 * back to the screen that the meal's source names.
 */
import { router, useNavigation } from 'expo-router';
import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import type { Address } from '@/lib/addressValues';
import type {
  MealDetailRouteParams,
  PlanOpenParams,
  RationBuilderRouteParams,
} from '@/lib/plan/planRouteParams';
import { alerts } from '@/platform/alerts';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { Card } from '@/ui/Card';
import { goBack } from '@/ui/goBack';
import { LoadFailure } from '@/ui/LoadFailure';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { Spinner } from '@/ui/Spinner';
import { space } from '@/ui/theme';
import { useLargeText } from '@/ui/useLargeText';
import { Badge, Spread } from '../pieces';
import { mealSignature } from './createMealInsights';
import { type MealAddress, readMealAddress } from './mealAddress';
import { mealMetrics } from './mealMetrics';
import { MealResponseSummary } from './MealResponseSummary';
import { ContributionCard, NutrientCard } from './nutrientPanels';
import { ProductDetails } from './ProductDetails';
import { ProductRow } from './ProductRow';
import { SummaryCard } from './SummaryCard';
import { useMealDetail } from './useMealDetail';
import { useRevealRow } from './useRevealRow';

/**
 * Shared by the first load and by later updates, where it is also the spoken label.
 */
const UPDATING = 'Обновляю данные…';

/**
 * Decides both the badge and the editor; any other source is treated as the plan's.
 */
const isFromBuilder = ({ source }: MealAddress) => source === 'ration_builder';

/** Goes back to the screen where it lies underneath, so that looking and editing in turn don't pile screens up. */
function openEditor(address: MealAddress, screenBelow: string | undefined) {
  // The date is the one thing neither editor can do without, so its absence is told before any
  // navigation. The slot goes only to the builder.
  const { ymd, slot } = address;
  if (!ymd) {
    alerts.show('Дата не выбрана', 'Не удалось открыть редактирование без даты приёма.');
  } else if (isFromBuilder(address) && screenBelow === 'ration-builder') {
    // It is still on this meal; a new address would start it afresh, scrolled away from the food.
    router.back();
  } else if (isFromBuilder(address)) {
    // Names the slot as well as the day, so the builder is addressed to this very meal.
    const params: RationBuilderRouteParams = { ymd, open_slot: slot };
    router.dismissTo({ pathname: '/plan/ration-builder', params });
  } else {
    // The plan is opened on the day in its food mode, with no slot.
    const params: PlanOpenParams = { openYmd: ymd, openMode: 'food' };
    router.dismissTo({ pathname: '/plan', params });
  }
}

/**
 * The key is the whole route, so a change in any parameter mounts a fresh MealDetail, and the open
 * row or scroll position of one meal doesn't carry over to another.
 */
export function MealDetailScreen({ route }: { route: Address<MealDetailRouteParams> }) {
  return <MealDetail key={JSON.stringify(route)} address={readMealAddress(route)} />;
}

function MealDetail({ address }: { address: MealAddress }) {
  // products is empty-valued until the first load brings some, and an empty list is a loaded meal
  // without food. The checks below rely on that difference: an empty list still draws the cards.
  const { products, familySize, load, insights, openRow, rowToReveal, toggle, reload } =
    useMealDetail(address);
  // Takes the row to bring into view and gives back the handlers that report where the list and
  // its rows are placed.
  const { scrollRef, onListLayout, onRowLayout } = useRevealRow(rowToReveal);
  const navigation = useNavigation();
  // The last route is this screen, so the second from the end is the one beneath it; there may be
  // none. It is read at the press, when the stack is current.
  const edit = () => openEditor(address, navigation.getState()?.routes.at(-2)?.name);
  // Before the products come this is worked out from an empty list, but it is shown only once they
  // are there.
  const metrics = mealMetrics(products ?? [], insights.insights, address.mealTargetKcal);
  // The summary is drawn first: all the rest is several screens long.
  const isPastTop = useDeferredValue(true, false);

  // Without products, loading or failure takes the body; with them, it shrinks to a line by the
  // badge or in the footer. The summary is keyed by the meal's signature, so changed products fold
  // it again. A row reports its position within its card, which is why the list's own place is
  // reported too. Details are built only for the row whose key is openRow.
  return (
    <Screen
      title="Разбор приёма пищи"
      subtitle={`${address.title} · ${address.ymd || 'дата не выбрана'}`}
      onBack={() => goBack('/plan')}
      scrollRef={scrollRef}
      footer={
        <>
          {products && load.kind === 'failed' && <RefreshFailureLine text={load.text} onRetry={reload} />}
          <Button label="Изменить" icon="pencil-outline" onPress={edit} />
        </>
      }
    >
      <Spread>
        {isFromBuilder(address) ? (
          <Badge icon="playlist-edit" tone="accent" text="Собери рацион" />
        ) : (
          <Badge icon="calendar-check-outline" tone="accent" text="Автоплан" />
        )}
        {products && load.kind === 'loading' && <Updating />}
      </Spread>
      {!products && load.kind === 'loading' && <Loading text={UPDATING} />}
      {!products && load.kind === 'failed' && <LoadFailure text={load.text} onRetry={reload} />}
      {products && (
        <SummaryCard metrics={metrics} dayTargetKcal={address.dayTargetKcal}>
          <MealResponseSummary
            key={mealSignature(products)}
            response={insights.mealResponse}
            isAwaited={insights.request.kind === 'asking'}
          />
        </SummaryCard>
      )}
      {products && isPastTop && (
        <>
          <NutrientCard metrics={metrics} />
          <View onLayout={onListLayout}>
            <Card title={`Продукты в ${address.title.toLowerCase()}`}>
              {products.length === 0 && (
                <AppText variant="small" tone="muted">
                  В этом приёме пока нет продуктов для разбора.
                </AppText>
              )}
              {products.map((product) => (
                <ProductRow
                  key={product.rowKey}
                  product={product}
                  familySize={familySize}
                  onPress={() => toggle(product)}
                  onPlaced={(y) => onRowLayout(product.rowKey, y)}
                  details={
                    product.rowKey === openRow && (
                      <ProductDetails product={product} metrics={metrics} {...insights} />
                    )
                  }
                />
              ))}
            </Card>
          </View>
          <ContributionCard products={products} />
        </>
      )}
    </Screen>
  );
}

/** Beside the badge, where it comes and goes without moving the cards. */
function Updating() {
  // Large text leaves no room for the words beside the badge, so just the spinner is drawn; the
  // label still speaks them.
  const largeText = useLargeText();
  return (
    <View role="status" aria-label={UPDATING} style={styles.updating}>
      <Spinner size={16} />
      {!largeText && (
        <AppText variant="meta" tone="muted">
          {UPDATING}
        </AppText>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ updating: { flexDirection: 'row', alignItems: 'center', gap: space.sm } });
