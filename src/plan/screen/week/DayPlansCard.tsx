/*
 * Lays out the card of the week: the strategy ribbon, the strip of days and the window of the open
 * day, or a waiting box while there are no days. The cells are derived once per render from the
 * tab's state and feed the banner, the strip and the window alike, so these agree on which day is
 * open. The card also reports where its parts lie to whoever placed it.
 */
import { StyleSheet, View } from 'react-native';
import { AppText } from '@/ui/AppText';
import { lines, radius, space } from '@/ui/theme';
import { VmPremiumPanel } from '@/ui/VmPremiumPanel';
import type { PlanTabActions, PlanTabState } from '../../state/planTabState';
import type { TrainingWeekLogic } from '../../workout/trainingWeekLogic';
import { OpenDayWindow } from '../window/OpenDayWindow';
import { dayCellsOf } from './dayCells';
import { DayStrip } from './DayStrip';
import { ribbonContentOf } from './ribbonContent';
import { StrategyRibbon } from './StrategyRibbon';
import { WarmUpBox } from './WarmUpBox';

interface DayPlansCardProps {
  state: PlanTabState;
  actions: PlanTabActions;
  weekLogic: TrainingWeekLogic;
  /**
   * The position is that of the block that holds ribbon, strip and window, measured from its
   * parent. The dates come along in the order of the cells and tell which days the measurement
   * belongs to.
   */
  onRowLayout: (ymds: string[], topInCard: number) => void;
  /**
   * Passed straight to the open day's window, which does the calling.
   */
  onWindowLayout: (ymd: string, topInRow: number) => void;
}

export function DayPlansCard({ state, actions, weekLogic, onRowLayout, onWindowLayout }: DayPlansCardProps) {
  const ribbon = ribbonContentOf(state.apiPlan, weekLogic);
  const cells = dayCellsOf(state);
  // Undefined when no day is open; a small spacer then takes the window's place below the strip.
  // If several cells were expanded, the first would win.
  const openCell = cells.find((cell) => cell.isExpanded);

  return (
    <VmPremiumPanel variant="instrument">
      {cells.some((cell) => cell.isPreview) && <PreviewBanner />}
      {cells.length === 0 ? (
        <WarmUpBox isFamilyView={state.isFamilyView} />
      ) : (
        <View
          onLayout={({ nativeEvent }) =>
            onRowLayout(
              cells.map((cell) => cell.ymd),
              nativeEvent.layout.y,
            )
          }
        >
          <StrategyRibbon content={ribbon} />
          <DayStrip cells={cells} isCompleting={state.isCompletingTraining} actions={actions} />
          {!openCell && <View style={styles.end} />}
          {openCell && (
            <OpenDayWindow cell={openCell} state={state} actions={actions} onLayout={onWindowLayout} />
          )}
        </View>
      )}
    </VmPremiumPanel>
  );
}

/**
 * One preview day among the cells is enough to show it. With no cells it cannot appear above the
 * waiting box.
 */
function PreviewBanner() {
  return (
    <View style={styles.banner}>
      <AppText variant="eyebrow" tone="accent" style={styles.tag}>
        ПРЕВЬЮ
      </AppText>
      <AppText variant="small" tone="soft">
        Продолжается текущая стратегия
      </AppText>
    </View>
  );
}

const styles = StyleSheet.create({
  end: { height: space.sm },
  banner: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space.sm,
    marginHorizontal: space.lg,
    paddingVertical: space.md,
    borderBottomWidth: 1,
    borderBottomColor: lines.soft,
  },
  // The same broken edge as the days that it speaks of.
  tag: {
    paddingHorizontal: space.sm,
    paddingVertical: space.xxs,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: lines.accent,
  },
});
