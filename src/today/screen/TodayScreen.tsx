import { router, useNavigation } from 'expo-router';
import { todayActualNutritionTotals } from '@/lib/nutrition/foodTotals';
import { readText } from '@/lib/read';
import { calcWaterTargetMl } from '@/lib/nutrition/waterLog';
import { Loading } from '@/ui/Loading';
import { Screen } from '@/ui/Screen';
import { useLatest } from '@/ui/useLatest';
import {
  openDayNutrition,
  openRationBuilder,
  openStrengthGoal,
  openTodayAutoPlan,
  openTodayPlan,
  type TabNavigation,
} from '../handOffs/openFromToday';
import { type Today, useToday } from '../useToday';
import { DayHeader } from './DayHeader';
import { eatenSlotCount, eveningFormOf, routePercent } from './dayProgress';
import { ErrorPanel } from './ErrorPanel';
import { EveningCard } from './EveningCard';
import { focusMealOf } from './focusMeal';
import { FocusMealPanel } from './FocusMealPanel';
import { GoalsPanel } from './GoalsPanel';
import { RationBuilderRow } from './RationBuilderRow';
import { stepsGoal } from './steps';
import { useDayShapeLog } from './useDayShapeLog';
import { WaterCard } from './WaterCard';
import { WorkoutCard } from './WorkoutCard';
import { dayModeLabel, workoutSummary } from './workoutSummary';

/** `eveningPreview` is for trying the evening card out by day; no screen of the app sets it. */
export function TodayScreen({ eveningPreview = false }: { eveningPreview?: boolean }) {
  const today = useToday({ eveningPreview });
  const spinning = today.loading && !today.plan;
  useDayShapeLog(today.plan, today.todayDay);

  if (spinning) {
    return (
      <Screen scroll={false}>
        <Loading text="Загружаю сегодняшний день…" />
      </Screen>
    );
  }
  return <Day today={today} eveningPreview={eveningPreview} />;
}

function Day({ today, eveningPreview }: { today: Today; eveningPreview: boolean }) {
  const { plan, todayDay, nutritionSummary, log, localToday, loadError, strengthAssessment } = today;
  const tabs = useNavigation<TabNavigation>();
  // Unchanging, so that a glass of water redraws nothing but the water and the dial.
  const openMeal = useLatest(() => openTodayAutoPlan(tabs, today));
  const openBuilder = useLatest(() => openRationBuilder(tabs, today));
  const openNutrition = useLatest(() => openDayNutrition(today));
  const openTraining = useLatest(() => openTodayPlan(tabs, today));
  const openStrength = useLatest(() => openStrengthGoal(tabs));
  const openEvening = () =>
    router.push(
      eveningPreview ? { pathname: '/day-review', params: { previewEvening: '1' } } : '/day-review',
    );

  const steps = stepsGoal(plan, today.checkins, localToday);
  const waterTargetMl = calcWaterTargetMl(today.profile, todayDay?.workout);

  return (
    <Screen wide refresh={{ refreshing: today.refreshing, onRefresh: today.refresh }}>
      <DayHeader dayNumber={today.planDayNumber} ymd={today.ymd} mode={dayModeLabel(plan, todayDay)} />
      {!!loadError && <ErrorPanel message={loadError} />}
      <EveningCard form={eveningFormOf(today.dayReview, eveningPreview)} onPress={openEvening} />
      <FocusMealPanel focus={focusMealOf(plan, todayDay, nutritionSummary)} onPress={openMeal} />
      <RationBuilderRow onPress={openBuilder} />
      <GoalsPanel
        eatenSlotCount={log && eatenSlotCount(log)}
        mealCount={nutritionSummary.meals.length}
        eaten={log && todayActualNutritionTotals(log)}
        targets={today.macroTargets}
        areTargetsEstimated={plan === null}
        routePercent={routePercent(today, waterTargetMl)}
        steps={steps}
        waterCard={<WaterCard ml={today.waterMl} targetMl={waterTargetMl} saving={today.waterSaving} />}
        onOpen={openNutrition}
      />
      <WorkoutCard
        workout={workoutSummary(todayDay, steps.targetLabel)}
        assessment={
          strengthAssessment && (readText(strengthAssessment.scheduled_ymd) > localToday ? 'later' : 'due')
        }
        onOpen={openTraining}
        onOpenStrength={openStrength}
      />
    </Screen>
  );
}
