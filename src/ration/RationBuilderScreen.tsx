import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { Screen } from '@/ui/Screen';
import { Segmented } from '@/ui/Segmented';
import { Spinner } from '@/ui/Spinner';
import { space, TOUCH_SIZE } from '@/ui/theme';
import type { RationOpening } from './builder/createRationBuilder';
import { AddFoodSheet } from './screen/AddFoodSheet';
import { CoachedRationSummary, DaySummary } from './screen/DaySummary';
import { MealActions } from './screen/MealActions';
import { MealCard } from './screen/MealCard';
import { NutritionCoachTipCard } from './screen/NutritionCoachTipCard';
import { RemainingCard } from './screen/RemainingCard';
import { useScrollToNewRow } from './screen/useScrollToNewRow';
import { useRationBuilder } from './useRationBuilder';

const leave = () => goBack('/plan');

/** With `coached`, a coached member's own diary. Another day or meal in the address starts it afresh. */
export function RationBuilderScreen(opening: RationOpening) {
  const { coached, ymd, openSlot } = opening;
  return <Builder key={[coached?.owner, coached?.day ?? ymd, openSlot].join(':')} {...opening} />;
}

function Builder(opening: RationOpening) {
  const { state, actions } = useRationBuilder(opening);
  const { coached, ymd, day, meal } = state;
  const scrollRef = useScrollToNewRow(state.isAdding, meal.items.length);
  const isKnown = state.dayLog !== null;
  const totals = isKnown ? day.totals : null;

  return (
    <Screen
      wide
      scrollRef={scrollRef}
      title={coached ? 'Моё питание' : 'Ручной рацион'}
      subtitle={`${ymd} · сборка еды вручную`}
      onBack={coached ? undefined : leave}
      action={<View style={styles.activity}>{state.loading && isKnown && <Spinner />}</View>}
      refresh={{ refreshing: state.refreshing, onRefresh: actions.refresh }}
      footer={<MealActions state={state} actions={actions} />}
    >
      {coached ? (
        <>
          <Button compact variant="quiet" label="← К режиму тренера" onPress={leave} />
          <CoachedRationSummary context={coached} actual={totals ?? coached.actual ?? null} />
        </>
      ) : (
        <>
          <DaySummary
            ymd={ymd}
            meal={meal}
            totals={totals}
            forecast={state.forecast}
            targets={day.targets}
            isEstimate={!state.planTargets}
          />
          <NutritionCoachTipCard
            ymd={ymd}
            day={day}
            profile={state.profile}
            quotas={state.quotas}
            tip={state.tip}
            loading={state.tipLoading}
            onPress={actions.followTip}
          />
        </>
      )}
      {(!coached || coached.targets) && (
        <RemainingCard remaining={day.remaining} over={day.over} isEstimate={!isKnown} />
      )}

      <View>
        <View style={styles.heading}>
          <AppText variant="subheading" role="heading" aria-level={2}>
            Еда
          </AppText>
          {!coached && (
            <Button
              compact
              variant="quiet"
              icon="fridge-outline"
              label="Мои продукты"
              onPress={() => router.push('/plan/food-library')}
              style={styles.library}
            />
          )}
        </View>
        <Segmented
          snug
          label="Приём пищи"
          options={day.meals.map(({ slot, title }) => ({ value: slot, label: title }))}
          selected={meal.slot}
          onPress={actions.toggleMeal}
        />
      </View>
      <MealCard
        meal={meal}
        isKnown={isKnown}
        loading={state.loading}
        busy={state.busy}
        isConfirming={state.confirmingSlot === meal.slot}
        actions={actions}
      />
      <AddFoodSheet state={state} actions={actions} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  activity: { width: TOUCH_SIZE, height: TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
  heading: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    minHeight: TOUCH_SIZE,
    marginTop: -space.sm,
    paddingLeft: space.md,
  },
  library: { paddingHorizontal: space.md },
});
