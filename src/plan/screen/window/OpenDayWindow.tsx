import { lazy, Suspense } from 'react';
import { StyleSheet, View } from 'react-native';
import { planOwnerId } from '@/lib/planStore/planPayload';
import { Appear } from '@/ui/Appear';
import { Segmented } from '@/ui/Segmented';
import { space } from '@/ui/theme';
import { useLatest } from '@/ui/useLatest';
import { foodWindowOptionsOf } from '../../food/foodWindowOptions';
import type { DayMode, PlanTabActions, PlanTabState } from '../../state/planTabState';
import { dayActivityTabLabel } from '../../workout/workoutKind';
import type { DayCellValues } from '../week/dayCells';
import { STRIP_MARGIN } from '../week/DayStrip';
import { FoodPanel } from './FoodPanel';
import { LegacyActivityPanel } from './LegacyActivityPanel';

/** Most members never see it, so it is no part of the app's start. */
const CoachingActivity = lazy(async () => ({
  default: (await import('@/coaching/training/CoachingActivity')).CoachingActivity,
}));

interface OpenDayWindowProps {
  cell: DayCellValues;
  state: PlanTabState;
  actions: PlanTabActions;
  onLayout: (ymd: string, top: number) => void;
}

export function OpenDayWindow({ cell, state, actions, onLayout }: OpenDayWindowProps) {
  const { row, ymd } = cell;
  const mode = state.openDay?.mode ?? 'food';
  const toggleMode = useLatest((pressed: DayMode) => actions.toggleExpandedDayMode(ymd, pressed));
  const Frame = state.scrollRequest?.cause === 'mode' ? Appear : View;

  return (
    <>
      <ModeRow activityLabel={dayActivityTabLabel(row)} mode={mode} onPress={toggleMode} />
      {/* Only what is new is told its place. A marker is cheaper to make anew than the whole window. */}
      <View
        key={`${ymd} ${mode}`}
        onLayout={({ nativeEvent }) => onLayout(ymd, nativeEvent.layout.y)}
        style={styles.marker}
      />
      <Frame key={mode} style={styles.window}>
        {mode === 'food' ? (
          <FoodPanel day={row} options={foodWindowOptionsOf(state, row)} />
        ) : (
          <TrainingPanel cell={cell} plan={state.apiPlan} />
        )}
      </Frame>
    </>
  );
}

/** The workouts that a trainer has set, or those of the plan. A family's plan is nobody's to coach. */
function TrainingPanel({ cell, plan }: { cell: DayCellValues; plan: PlanTabState['apiPlan'] }) {
  const own = <LegacyActivityPanel day={cell.row} plan={plan} />;
  return (
    <Suspense fallback={own}>
      <CoachingActivity
        userId={plan ? planOwnerId(plan) : ''}
        day={cell.ymd}
        disabled={!cell.ymd || !!(plan?.family_id || plan?.family_effective_context)}
        fallback={() => own}
      />
    </Suspense>
  );
}

interface ModeRowProps {
  activityLabel: string;
  mode: DayMode;
  onPress: (mode: DayMode) => void;
}

function ModeRow({ activityLabel, mode, onPress }: ModeRowProps) {
  const options = [
    { value: 'food', label: 'Еда' },
    { value: 'training', label: activityLabel },
  ] as const;
  return (
    <View style={styles.modes}>
      <Segmented label="Что показать" options={options} selected={mode} onPress={onPress} />
    </View>
  );
}

const styles = StyleSheet.create({
  modes: { paddingHorizontal: STRIP_MARGIN + space.xxs, paddingTop: space.xxs },
  marker: { height: space.sm },
  window: { paddingHorizontal: space.lg, paddingBottom: space.sm },
});
