/*
 * Lays out the meal editor from one state and one set of actions, both taken from the editor's
 * hook and passed down, so the parts below hold no copy of the meal. The page runs from the meal
 * switch through the day's tank and a possible offer to the list of foods, with the confirm
 * actions in the footer. The only state kept here is whether the notice about dishes is shown.
 * Presses go back up through the actions and return as new state.
 */
import { useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { goBack } from '@/ui/goBack';
import { DayMacroTank, TANK_WIDTH } from '@/ui/macroTank/DayMacroTank';
import { Screen } from '@/ui/Screen';
import { Segmented } from '@/ui/Segmented';
import { useLeaveOvernight } from '@/ui/useLeaveOvernight';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import { offerCardOf } from '../offers/offerCard';
import type { DayTank, EditorRoute } from '../state/editorState';
import { useAutoPlan } from '../useAutoPlan';
import { CompositionCard } from './CompositionCard';
import { EmptyMeal } from './EmptyMeal';
import { MealActions } from './MealActions';
import { OfferPanel } from './OfferPanel';
import { AddProductSheet } from './sheets/AddProductSheet';
import { ReplacementSheet } from './sheets/ReplacementSheet';
import { OFFER_GAP, useListHeldInPlace } from './useListHeldInPlace';

export function AutoPlanScreen({ route }: { route: EditorRoute }) {
  const { state, actions } = useAutoPlan(route);
  const { ymd, mealTitle, mealSchedule, selectedSlot, shownItems, activeItems, saving } = state;
  useLeaveOvernight(ymd);
  // An edit is drawn first, the card that it brings a moment later.
  const recountCardShown = useDeferredValue(state.recountCardShown) && state.recountCardShown;
  // The deferred flag replaces the one in the state, so this has to come after the spread. When
  // the flag turns true, the card waits for the deferred render; when it turns false, the card
  // goes at once, because both values must be true.
  const offer = offerCardOf({ ...state, recountCardShown });

  // The hook is told the meal and the kind of offer, and hands back props for both the page and
  // the list. All of them, and the ref on the offer, must be attached for it to work.
  const { offerRef, pageProps, listProps, showEndWhenGrown } = useListHeldInPlace(selectedSlot, offer?.kind);
  const [dishNoticeShown, setDishNoticeShown] = useState(false);
  // The notice makes the page longer at its end, so the hook is asked to show the end before the
  // state changes. A second press adds no height and must not ask again.
  function buildDishDraft() {
    if (!dishNoticeShown) showEndWhenGrown();
    setDishNoticeShown(true);
  }

  // The empty state depends on the foods shown, the confirm button on the active ones. If every
  // food is removed, the list therefore stays, with its restore buttons, while there is nothing to
  // confirm. The offer's card names the action its button runs, so a new kind of offer needs an
  // action under that name.
  return (
    <>
      <Screen
        title="AI планер"
        subtitle={[mealTitle, ymd, 'AI-сборка приема еды'].filter(Boolean).join(' · ')}
        onBack={() => goBack('/plan')}
        refresh={{ refreshing: state.refreshing, onRefresh: actions.refreshScreen }}
        footer={
          <MealActions
            hasFood={activeItems.length > 0}
            hasChanges={state.hasChanges}
            slotConfirmed={state.slotConfirmed}
            saving={saving}
            actions={actions}
          />
        }
        {...pageProps}
      >
        <Segmented
          label="Приём пищи"
          options={mealSchedule.map(({ slot, title }) => ({ value: slot, label: title }))}
          selected={selectedSlot}
          onPress={actions.openMealSlot}
        />
        <DayPanel tank={state.tank} ymd={ymd} />
        <View style={styles.meal}>
          {offer && <OfferPanel ref={offerRef} card={offer} onPress={() => actions[offer.button.action]()} />}
          {shownItems.length === 0 ? (
            <EmptyMeal
              snapshotLoading={state.snapshotLoading}
              familyPlan={state.familyPlan}
              hasHandOff={state.hasHandOff}
            />
          ) : (
            <View {...listProps}>
              <CompositionCard
                slot={selectedSlot}
                items={shownItems}
                activeCount={activeItems.length}
                totals={state.mealTotals}
                editable={state.editable}
                saving={saving}
                dishNoticeShown={dishNoticeShown}
                onBuildDish={buildDishDraft}
                actions={actions}
              />
            </View>
          )}
        </View>
      </Screen>
      <AddProductSheet
        sheet={state.addSheet}
        mealTitle={mealTitle}
        mealKcal={state.mealTotals.kcal}
        manualFields={state.manualFields}
        candidate={state.addCandidate}
        saving={saving}
        actions={actions}
      />
      <ReplacementSheet sheet={state.replacementSheet} saving={saving} actions={actions} />
    </>
  );
}

/**
 * The seed ties the tank's shape to the date, so editing the meal does not change it. Without a
 * date the word "today" stands in.
 */
function DayPanel({ tank, ymd }: { tank: DayTank; ymd: string }) {
  return (
    <VmPremiumPanel variant="hero">
      <View style={styles.tank}>
        <DayMacroTank {...tank} tolerancePercent={10} shapeSeed={`day:${ymd || 'today'}`} frameless />
      </View>
    </VmPremiumPanel>
  );
}

/**
 * The gap above the list comes from the hook that holds the list in place, so both work with the
 * same distance. Change it there, not here.
 */
const styles = StyleSheet.create({
  meal: { flexGrow: 1, gap: OFFER_GAP },
  tank: { alignSelf: 'center', width: '100%', maxWidth: TANK_WIDTH },
});
