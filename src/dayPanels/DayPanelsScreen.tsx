import { createRef, useEffect, useState, useSyncExternalStore } from 'react';
import { Animated, type ScrollView, StyleSheet } from 'react-native';
import { createPlanTab } from '@/plan/state/createPlanTab';
import { dayCellsOf } from '@/plan/screen/week/dayCells';
import { reducedMotion } from '@/platform/reducedMotion';
import { Chips } from '@/ui/Chips';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { useOnFocus } from '@/ui/useOnFocus';
import { usePresence } from '@/ui/usePresence';
import { bindAddFoodForm } from './addFood/AddFoodForm';
import { createDayPanels, type OpenFood } from './createDayPanels';
import { MealItemGramsSheet } from './day/MealItemGramsSheet';
import { FamilyTrainingPortionCard } from './dish/FamilyTrainingPortionCard';
import { MealDishAdvicePanel } from './dish/MealDishAdvicePanel';
import { FamilyPanel } from './family/FamilyPanel';
import { StrengthFocusLine } from './list/StrengthFocusLine';
import { WeeklyProducts } from './list/WeeklyProducts';
import type { MealCardParts } from './planTab';
import { renderExpandedFoodPanel } from './renderExpandedFoodPanel';
import { FoodReplacementSheet } from './replacement/FoodReplacementSheet';

function connect() {
  const planTab = createPlanTab();
  const panels = createDayPanels(planTab);
  const scrollRef = createRef<ScrollView>();
  const parts: MealCardParts = {
    AddFoodForm: bindAddFoodForm(panels.addFood, scrollRef),
    DishAdvice: MealDishAdvicePanel,
    FamilyTrainingPortion: FamilyTrainingPortionCard,
  };
  return { planTab, panels, parts, scrollRef };
}

/** The panels on a plan tab of their own, for whoever works on them: members see the compact window of a day. */
export function DayPanelsScreen() {
  const [{ planTab, panels, parts, scrollRef }] = useState(connect);
  useEffect(() => planTab.open(), [planTab]);
  useOnFocus(planTab.focus, planTab.blur);
  const { tab, shopping, family, replacement, gramsEdit } = panels;
  const state = useSyncExternalStore(tab.subscribe, tab.get);
  const openFood = useSyncExternalStore(tab.subscribe, panels.getOpenFood);
  const cells = dayCellsOf(state);
  const { scrollRequest, isRefreshing } = state;
  const refreshError = state.refreshError || state.planError;
  const { refreshCurrentScreen } = planTab.actions;

  // The open day stands at the top. A change made further down may have opened another day or meal.
  useEffect(() => {
    if (scrollRequest) scrollRef.current?.scrollTo({ y: 0, animated: !reducedMotion.get() });
  }, [scrollRequest, scrollRef]);

  function pressDay(id: string) {
    const cell = cells.find((each) => each.id === id);
    if (cell) planTab.actions.pressDay(cell.row, cell.ymd);
  }

  return (
    <Screen
      title="План"
      scrollRef={scrollRef}
      refresh={{ refreshing: isRefreshing, onRefresh: refreshCurrentScreen }}
      footer={
        !!refreshError && (
          <RefreshFailureLine text={refreshError} retrying={isRefreshing} onRetry={refreshCurrentScreen} />
        )
      }
    >
      {state.view === 'loading' && <Loading text="Загружаю план…" />}
      <Chips
        label="День"
        options={cells.map(({ id, title, spoken }) => ({ value: id, label: title, spoken }))}
        selected={cells.find(({ isExpanded }) => isExpanded)?.id ?? null}
        onPress={pressDay}
      />
      <OpenDay food={openFood} parts={parts} />
      <StrengthFocusLine tab={tab} />
      <FamilyPanel tab={tab} family={family} />
      <WeeklyProducts tab={tab} shopping={shopping} onReplaceFood={replacement.actions.onReplaceFood} />
      <FoodReplacementSheet tab={tab} replacement={replacement} />
      <MealItemGramsSheet edit={gramsEdit} />
    </Screen>
  );
}

/** A day that closes fades, so that a second tap on a meal's tab is seen to have done something. */
function OpenDay({ food, parts }: { food: OpenFood | null; parts: MealCardParts }) {
  const [last, setLast] = useState(food);
  const { present, progress } = usePresence(food !== null);
  if (food && food !== last) setLast(food);
  const shown = food ?? last;
  if (!present || !shown) return null;
  return (
    <Animated.View style={[{ opacity: progress }, !food && styles.leaving]}>
      {renderExpandedFoodPanel(shown.day, { ...shown.options, parts, premiumPreview: false })}
    </Animated.View>
  );
}

const styles = StyleSheet.create({ leaving: { pointerEvents: 'none' } });
