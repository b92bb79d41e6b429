/*
 * Shows the breakdown of one day: goals against confirmed food, then nutrients, then what the
 * products of each meal added. The address gives the member, the day and fallback targets; from
 * these a store is made for the mounted screen, and a hook passes its state on. A ready snapshot
 * supplies the log, from which items, meals, totals and nutrient lines are worked out while
 * rendering. A failed refresh keeps the day on screen and adds a retry line, while a day that
 * could not be loaded at all shows an error text.
 */
import { useDeferredValue, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { type Address, addressDay, addressId, addressNumber, addressWholeNumber } from '@/lib/addressValues';
import { formatDayAndMonth } from '@/lib/localDay';
import type { NutritionDayLog } from '@/lib/nutrition/dayLog';
import {
  confirmedNutritionItems,
  groupConfirmedNutritionItems,
  type LoggedMeal,
  nutritionMacroTotals,
} from '@/lib/nutrition/loggedItems';
import { macrosBy } from '@/lib/nutrition/macros';
import type { NutritionDayRouteParams } from '@/lib/plan/planRouteParams';
import { Card } from '@/ui/Card';
import { EmptyState } from '@/ui/EmptyState';
import { goBack } from '@/ui/goBack';
import { Notice } from '@/ui/Notice';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { isMacro, NUTRIENT_IDS } from '../nutrients';
import { Badge, Heading, Tiles } from '../pieces';
import { createNutritionDay } from './createNutritionDay';
import { badgeText, nutrientLinesOf, nutrientSummariesOf } from './dayFigures';
import { MacroTile } from './MacroTile';
import { MealGroup } from './MealGroup';
import { NutrientRow } from './NutrientRow';

/**
 * Upper bounds handed to the readers of the address, for a target and for the day number in the
 * subtitle.
 */
const MAX_TARGET = 100_000;
const MAX_DAY_NUMBER = 10_000;

type Props = { route: Address<NutritionDayRouteParams> };

export function NutritionDayScreen({ route }: Props) {
  // The store is made once per mount, so another address has to remount the screen. Without the
  // key the old day would stay.
  return <NutritionDay key={JSON.stringify(route)} route={route} />;
}

function useNutritionDay(route: Props['route']) {
  // A target missing from the address becomes 0, which the tile words as not set.
  const routeTargets = macrosBy((name) => addressNumber(route[`target_${name}`], MAX_TARGET) ?? 0);
  const [day] = useState(() =>
    createNutritionDay(addressId(route.user_id), addressDay(route.ymd) ?? '', routeTargets),
  );
  const state = useSyncExternalStore(day.subscribe, day.get);
  const [refreshing, setRefreshing] = useState(false);
  // start begins the load and returns its own cleanup, which ends the subscriptions on unmount.
  useEffect(() => day.start(), [day]);

  async function onRefresh() {
    setRefreshing(true);
    // Forced, so that a recently loaded day is asked for again too. The next line relies on load
    // settling without an error even when the request fails, or the spinner would stay.
    await day.load(true);
    setRefreshing(false);
  }

  // Targets held with the snapshot win over those from the address, which serve until it is there.
  const snapshot = state.kind === 'ready' ? state.snapshot : undefined;
  return {
    state,
    log: snapshot?.log,
    targets: snapshot?.macroTargets ?? routeTargets,
    refresh: { refreshing, onRefresh },
  };
}

function subtitleOf(route: Props['route']): string {
  const ymd = addressDay(route.ymd);
  // A day of 12 puts "День 12 · " before the date; without a number the date stands alone.
  const dayNumber = addressWholeNumber(route.day, MAX_DAY_NUMBER);
  return `${dayNumber === null ? '' : `День ${dayNumber} · `}${ymd ? formatDayAndMonth(ymd) : 'сегодня'}`;
}

function NutritionDay({ route }: Props) {
  const { state, log, targets, refresh } = useNutritionDay(route);
  const items = confirmedNutritionItems(log);
  const meals = groupConfirmedNutritionItems(items);
  // Stays undefined without a log, so the tiles get null and show a dash rather than 0.
  const totals = log && nutritionMacroTotals(items);
  // True for a first load and for a refresh that the member waits for. It holds back the text
  // about missing nutrients, since the summaries may still be on their way.
  const isLoading = state.kind === 'loading' || (state.kind === 'ready' && state.refresh === 'running');
  const isStale = state.kind === 'ready' && state.refresh === 'failed';
  // The tiles are drawn first: all the rest is several screens long.
  const isPastTop = useDeferredValue(true, false);

  return (
    <Screen
      title="Разбор дня"
      subtitle={subtitleOf(route)}
      onBack={() => goBack('/plan')}
      refresh={refresh}
      footer={isStale && <RefreshFailureLine onRetry={refresh.onRefresh} />}
    >
      {log && <Badge icon="check-circle-outline" tone="success" text={badgeText(meals)} />}
      {state.kind === 'loading' && <Notice kind="busy" text="Собираю подтверждённый день…" />}
      {state.kind === 'failed' && <Notice kind="error" text={state.text} />}

      <Section title="Цели и факт" hint="только подтверждённая еда" />
      <Tiles>
        {NUTRIENT_IDS.filter(isMacro).map((id) => (
          <MacroTile key={id} id={id} current={totals?.[id] ?? null} target={targets[id]} />
        ))}
      </Tiles>

      {isPastTop && log && <NutrientsAndProducts log={log} meals={meals} isLoading={isLoading} />}
    </Screen>
  );
}

interface NutrientsAndProductsProps {
  log: NutritionDayLog;
  meals: LoggedMeal[];
  isLoading: boolean;
}

function NutrientsAndProducts({ log, meals, isLoading }: NutrientsAndProductsProps) {
  const summaries = nutrientSummariesOf(log);
  // Lines cover just the tracked nutrients, so they can be fewer than the summaries. The empty
  // text below goes by the summaries.
  const lines = nutrientLinesOf(summaries);
  return (
    <>
      <Section title="Нутриенты дня" hint="норма · съедено · остаток" />
      {lines.length > 0 && (
        <Card variant="instrument" contentStyle={styles.lines}>
          {lines.map((line) => (
            <NutrientRow key={line.id} line={line} />
          ))}
        </Card>
      )}
      {summaries.length === 0 && !isLoading && (
        <Card>
          <EmptyState
            icon="leaf"
            title="Нутриентный состав пока не рассчитан"
            text="Он появится после подтверждения продуктов с известным составом."
          />
        </Card>
      )}

      <Section title="Вклад продуктов" hint="в дневную норму" />
      {meals.map((meal) => (
        <MealGroup key={meal.slot} meal={meal} lines={lines} />
      ))}
      {meals.length === 0 && (
        <Card>
          <EmptyState
            icon="silverware-fork-knife"
            title="Факт дня ещё пуст"
            text="Здесь появятся только продукты из подтверждённых приёмов пищи."
          />
        </Card>
      )}
    </>
  );
}

function Section(heading: { title: string; hint: string }) {
  return (
    <View style={styles.section}>
      <Heading {...heading} />
    </View>
  );
}

const styles = StyleSheet.create({ section: { marginTop: space.sm }, lines: { gap: space.lg } });
