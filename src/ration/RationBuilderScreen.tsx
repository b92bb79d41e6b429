/*
 * Draws one day of eating, either the member's own or that of a coached member, and lets meals be
 * built in it. The outer component only chooses a key, and a changed key makes React discard the
 * inner one with all its state. The inner one takes state and actions from a single hook and hands
 * them down; the cards call the actions, and the result returns as new state. Parts that may lag a
 * frame get a deferred copy of that state, the rest get the current one.
 */
import { useDeferredValue } from 'react';
import { StyleSheet, View } from 'react-native';
import { Button } from '@/ui/Button';
import { goBack } from '@/ui/goBack';
import { Screen, ScreenHeader } from '@/ui/Screen';
import { Spinner } from '@/ui/Spinner';
import { space, TOUCH_SIZE } from '@/ui/theme';
import { useLeaveOvernight } from '@/ui/useLeaveOvernight';
import { useMemberTurn } from '@/ui/useMemberTurn';
import { NARROW_GAIN, useNarrowScreen } from '@/ui/useNarrowScreen';
import { hintFor } from './builder/coachTip';
import type { RationActions, RationOpening } from './builder/createRationBuilder';
import type { RationState } from './builder/rationState';
import { AddFoodSheet } from './screen/AddFoodSheet';
import { CoachedRationSummary } from './screen/CoachedRationSummary';
import { DaySummary } from './screen/DaySummary';
import { MealActions } from './screen/MealActions';
import { MealCard } from './screen/MealCard';
import { MealTabs } from './screen/MealTabs';
import { NutritionCoachTipCard } from './screen/NutritionCoachTipCard';
import { RemainingCard } from './screen/RemainingCard';
import { useScrollToNewRow } from './screen/useScrollToNewRow';
import { useRationBuilder } from './useRationBuilder';

/**
 * Kept outside the components, so every render passes on the same function.
 */
const leave = () => goBack('/plan');

/**
 * With `coached`, a coached member's own diary. Another day or meal in the address starts it afresh, and so does
 * another member: the tab keeps the screen when the phone changes hands.
 */
export function RationBuilderScreen(opening: RationOpening) {
  const { coached, ymd, openSlot } = opening;
  const turn = useMemberTurn();
  // Absent parts join as empty text: a turn of 3 with no coach, the day 2025-03-10 and lunch gives
  // "3::2025-03-10:lunch". The coached day goes before `ymd`. Anything that should start the diary
  // afresh has to be part of this key.
  return <Builder key={[turn, coached?.owner, coached?.day ?? ymd, openSlot].join(':')} {...opening} />;
}

function Builder(opening: RationOpening) {
  const { state, actions } = useRationBuilder(opening);
  const { coached, ymd, day, meal } = state;
  // A coached diary doesn't lie upon the plan, but beside it.
  useLeaveOvernight(ymd, coached && leave);
  // A tap on the stepper draws the figures first. What only follows from them comes a frame later.
  const deferred = useDeferredValue(state);
  // Only while a new portion is set do the slower parts get the older copy. At other times they
  // take the current state and don't lag.
  const later = state.newPortion ? deferred : state;
  const scrollRef = useScrollToNewRow(state.isAdding, meal.items.length);
  const isNarrow = useNarrowScreen();
  // Null means that the day has not been read, which is different from a day with nothing eaten.
  const isKnown = state.dayLog !== null;
  // Null keeps an unread day from showing as zeros. A coached diary falls back on the figures that
  // came with its context.
  const totals = isKnown ? day.totals : null;
  // Shared by both layouts: the own diary passes it to the screen, the coached one to a header
  // below the back button. The spinner is for a known day that is loading again, and its box has a
  // fixed size, so the title doesn't move when it comes and goes.
  const header = {
    subtitle: `${ymd} · сборка еды вручную`,
    action: <View style={styles.activity}>{state.loading && isKnown && <Spinner />}</View>,
  };

  // The remainder card is left out only for a coached member without targets.
  return (
    <Screen
      wide
      scrollRef={scrollRef}
      {...(!coached && { ...header, title: 'Ручной рацион', onBack: leave })}
      refresh={{ refreshing: state.refreshing, onRefresh: actions.refresh }}
      footer={<MealActions state={later} actions={actions} />}
    >
      {coached ? (
        <>
          <View>
            <Button
              compact
              variant="quiet"
              label="← К режиму тренера"
              onPress={leave}
              style={[styles.back, isNarrow && styles.inset]}
            />
            <ScreenHeader title="Моё питание" {...header} />
          </View>
          <CoachedRationSummary context={coached} actual={isKnown ? day.totals : (coached.actual ?? null)} />
        </>
      ) : (
        <>
          <DaySummary
            ymd={ymd}
            meal={meal}
            totals={totals}
            forecast={state.forecast}
            targets={day.targets}
            isEstimate={state.areTargetsEstimated}
          />
          <CoachTip state={later} actions={actions} />
        </>
      )}
      {(!coached || coached.targets) && (
        <RemainingCard remaining={day.remaining} over={day.over} isEstimate={!isKnown} />
      )}
      <MealTabs state={later} actions={actions} />
      <MealCard
        meal={meal}
        isKnown={isKnown}
        loading={state.loading}
        busy={later.busy}
        isConfirming={state.confirmingSlot === meal.slot}
        actions={actions}
      />
      <AddFoodSheet state={later} actions={actions} />
    </Screen>
  );
}

/**
 * Gets the deferred state, so working out the hint doesn't hold up a tap on the stepper.
 */
function CoachTip({ state, actions }: { state: RationState; actions: RationActions }) {
  const { ymd, day, profile, quotas, tip, tipLoading } = state;
  // Of a day that isn't known, the figures would say that nothing has been eaten.
  const hint = state.dayLog && hintFor(ymd, day, profile, quotas);
  // Both are handed over: the service's tip, and the app's own hint for when there is none.
  return <NutritionCoachTipCard tip={tip} fallback={hint} loading={tipLoading} onPress={actions.followTip} />;
}

/**
 * `inset` stands after `back` in the button's style list, so on a narrow screen its padding
 * replaces the 0.
 */
const styles = StyleSheet.create({
  activity: { width: TOUCH_SIZE, height: TOUCH_SIZE, alignItems: 'center', justifyContent: 'center' },
  back: { alignSelf: 'flex-start', paddingHorizontal: 0, marginBottom: -space.sm },
  inset: { paddingHorizontal: NARROW_GAIN },
});
