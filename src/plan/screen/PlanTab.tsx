/*
 * Turns the state of the plan tab into one of four screens: loading, not started, no profile, or
 * the running plan. `usePlanTab` supplies state and actions from the link, and the state passes
 * through `useQuietFamilyCheck` before anything is drawn. The running plan stacks a header, status
 * messages and the card of days, with a footer for a failed refresh and for food actions. Layout
 * callbacks report positions back to the scroll hook.
 */
import { View } from 'react-native';
import { Loading } from '@/ui/Loading';
import { RefreshFailureLine } from '@/ui/RefreshFailure';
import { Screen } from '@/ui/Screen';
import { space } from '@/ui/theme';
import { useShortScreen } from '@/ui/useShortScreen';
import { usePanelScroll } from '../panel/usePanelScroll';
import type { PlanLink, PlanTabActions, PlanTabState } from '../state/planTabState';
import { usePlanTab } from '../usePlanTab';
import { buildTrainingWeekLogic } from '../workout/trainingWeekLogic';
import { PlanHeader } from './header/PlanHeader';
import { PlanTitle } from './header/PlanTitle';
import { NoProfileView } from './NoProfileView';
import { PrestartView } from './PrestartView';
import { FamilyStatusCard, PlanStatus } from './StatusCards';
import { useQuietFamilyCheck } from './useQuietFamilyCheck';
import { DayPlansCard } from './week/DayPlansCard';
import { FoodActions, openFoodOf } from './window/FoodActions';

export function PlanTab({ link }: { link: PlanLink }) {
  const { state: loaded, actions } = usePlanTab(link);
  // Everything below reads this `state`, not `loaded`; using the latter would bypass the quiet
  // check and let its short notices move the screen.
  const state = useQuietFamilyCheck(loaded);

  switch (state.view) {
    case 'loading':
      return (
        <Screen>
          <PlanTitle />
          <Loading text="Загружаю план…" />
        </Screen>
      );
    case 'prestart':
      return (
        <PrestartView
          isStarting={state.isStarting}
          isRequestingPlan={state.isRequestingPlan}
          onStart={actions.startPlanWeek}
        />
      );
    case 'no_profile':
      return <NoProfileView />;
    case 'plan':
      return <RunningPlan state={state} actions={actions} />;
  }
}

function RunningPlan({ state, actions }: { state: PlanTabState; actions: PlanTabActions }) {
  const { apiPlan, profile, weekRows, familyStatus, refreshError } = state;
  // The hook gets a scroll request from the state and three measurements from layout: the header's
  // height, a row's top and the open panel's top.
  const { scrollRef, noteHeaderHeight, noteRowTop, notePanelTop } = usePanelScroll(state.scrollRequest);
  // Built once here and given to both the header and the days, so that the two describe the same
  // training week.
  const weekLogic = buildTrainingWeekLogic({ apiPlan, profile, week: weekRows });
  const gap = useShortScreen() ? space.sm : space.md;
  const openFood = openFoodOf(state);
  // False when there is neither a failure nor open food, so no empty footer is passed. With both,
  // the failure line stands above the food actions.
  const footer = (!!refreshError || openFood) && (
    <>
      {!!refreshError && (
        <RefreshFailureLine
          text={refreshError}
          retrying={state.isRefreshing}
          onRetry={actions.refreshCurrentScreen}
        />
      )}
      {openFood && <FoodActions {...openFood} />}
    </>
  );

  // The status and family cards sit inside the measured view on purpose: when one appears or goes,
  // the new height is reported and scrolling still reckons with it.
  return (
    <Screen
      wide
      scrollRef={scrollRef}
      footer={footer}
      refresh={{ refreshing: state.isRefreshing, onRefresh: actions.refreshCurrentScreen }}
    >
      <View style={{ gap }} onLayout={({ nativeEvent }) => noteHeaderHeight(nativeEvent.layout.height)}>
        <PlanHeader state={state} weekLogic={weekLogic} />
        <PlanStatus isRequesting={state.isRequestingPlan} error={state.planError} />
        {familyStatus && <FamilyStatusCard status={familyStatus} onRetry={actions.retryFamily} />}
      </View>
      <DayPlansCard
        state={state}
        actions={actions}
        weekLogic={weekLogic}
        onRowLayout={noteRowTop}
        onWindowLayout={notePanelTop}
      />
    </Screen>
  );
}
