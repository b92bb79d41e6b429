import { View } from 'react-native';
import { leadsToProfile } from '@/ui/LeadToSignIn';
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
import { openTrainingOf, TrainingCompletion } from './window/TrainingCompletion';

export function PlanTab({ link }: { link: PlanLink }) {
  const { state: loaded, actions } = usePlanTab(link);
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
          start={state.start}
          isRequestingPlan={state.isRequestingPlan}
          onStart={actions.startPlanWeek}
        />
      );
    case 'no_profile':
      return <NoProfileView planError={state.planError} />;
    case 'plan':
      return <RunningPlan state={state} actions={actions} />;
  }
}

function RunningPlan({ state, actions }: { state: PlanTabState; actions: PlanTabActions }) {
  const { apiPlan, profile, weekRows, familyStatus } = state;
  const { scrollRef, noteHeaderHeight, noteRowTop, notePanelTop } = usePanelScroll(state.scrollRequest);
  const weekLogic = buildTrainingWeekLogic({ apiPlan, profile, week: weekRows });
  const gap = useShortScreen() ? space.sm : space.md;
  const openFood = openFoodOf(state);
  const openTraining = openTrainingOf(state);
  // With no week to show, or a sign-in to offer, the card under the header says it instead.
  const refreshError = apiPlan && !leadsToProfile(state.refreshError) ? state.refreshError : '';
  const footer = (!!refreshError || openFood || openTraining) && (
    <>
      {!!refreshError && (
        <RefreshFailureLine
          text={refreshError}
          retrying={state.isRefreshing}
          onRetry={actions.refreshCurrentScreen}
        />
      )}
      {openFood && <FoodActions {...openFood} />}
      {openTraining && (
        <TrainingCompletion
          key={openTraining.ymd}
          isSending={state.isCompletingTraining}
          hasError={state.planError !== ''}
          onComplete={() => actions.completeDay(openTraining.row, openTraining.ymd)}
        />
      )}
    </>
  );

  return (
    <Screen
      wide
      scrollRef={scrollRef}
      footer={footer}
      refresh={{ refreshing: state.isRefreshing, onRefresh: actions.refreshCurrentScreen }}
    >
      <View style={{ gap }} onLayout={({ nativeEvent }) => noteHeaderHeight(nativeEvent.layout.height)}>
        <PlanHeader state={state} weekLogic={weekLogic} />
        <PlanStatus
          isRequesting={state.isRequestingPlan}
          error={state.planError === refreshError ? '' : state.planError}
          onRetry={apiPlan ? undefined : actions.refreshCurrentScreen}
        />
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
