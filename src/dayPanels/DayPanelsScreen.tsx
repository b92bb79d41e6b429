import { createRef, useEffect, useState, useSyncExternalStore } from 'react';
import type { ScrollView } from 'react-native';
import { createPlanTab } from '@/plan/state/createPlanTab';
import { planDayYmd } from '@/lib/plan/planDay';
import { Appear } from '@/ui/Appear';
import { Button } from '@/ui/Button';
import { Chips } from '@/ui/Chips';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useOnFocus } from '@/ui/useOnFocus';
import { bindAddFoodForm } from './addFood/AddFoodForm';
import { createDayPanels } from './createDayPanels';
import { ExpandedFoodPanel } from './day/ExpandedFoodPanel';
import { MealItemGramsSheet } from './day/MealItemGramsSheet';
import { FamilyTrainingPortionCard } from './dish/FamilyTrainingPortionCard';
import { MealDishAdvicePanel } from './dish/MealDishAdvicePanel';
import { FamilyPanel } from './family/FamilyPanel';
import { StrengthFocusLine } from './list/StrengthFocusLine';
import { WeeklyProducts } from './list/WeeklyProducts';
import type { MealCardParts } from './planTab';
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

/** The panels on a plan tab of their own. No route mounts it: the plan tab shows the compact window of a day. */
export function DayPanelsScreen() {
  const [{ planTab, panels, parts, scrollRef }] = useState(connect);
  useEffect(() => planTab.open(), [planTab]);
  useOnFocus(planTab.focus, planTab.blur);
  const { tab, shopping, family, replacement, gramsEdit } = panels;
  const { shownRows, openDay, view } = useSyncExternalStore(tab.subscribe, tab.get);
  const openFood = useSyncExternalStore(tab.subscribe, panels.getOpenFood);
  const days = shownRows.map((row) => ({ value: planDayYmd(row), label: planDayYmd(row).slice(8) }));

  function pressDay(ymd: string) {
    const row = shownRows.find((day) => planDayYmd(day) === ymd);
    if (row) planTab.actions.pressDay(row, ymd);
  }

  return (
    <Screen title="План" scrollRef={scrollRef}>
      {view === 'loading' && <Loading text="Загружаю план…" />}
      <Chips label="День" options={days} selected={openDay?.ymd ?? null} onPress={pressDay} />
      {openFood && (
        <Appear key={openDay?.ymd}>
          <ExpandedFoodPanel day={openFood.day} options={{ ...openFood.options, parts }} />
        </Appear>
      )}
      <StrengthFocusLine tab={tab} />
      <WeeklyProducts tab={tab} shopping={shopping} />
      <Button
        variant="secondary"
        icon="account-group-outline"
        label="Семья"
        onPress={family.openFamilyPanel}
      />
      <FamilyPanel tab={tab} family={family} />
      <FoodReplacementSheet tab={tab} replacement={replacement} />
      <MealItemGramsSheet edit={gramsEdit} />
    </Screen>
  );
}
