/*
 * Declares the five panels that the overview's buttons open by name, and hands each its share of
 * the state. The week picked in "history" returns through `onPickWeek` to the owner of the state,
 * and the other panels follow when the new state arrives.
 */
import { ProgressPanel } from '@/ui/ProgressWorkspace';
import { bodyResponseCard } from '../bodyResponse';
import type { DetailMode, ProgressState } from '../progressState';
import { ActualWeekPreview } from './ActualWeekPreview';
import { BodyPanel } from './BodyPanel';
import { BodyResponsePanel } from './BodyResponsePanel';
import { TrendsBlock } from './TrendsBlock';
import { describeWeekDecision, weekRangeText } from './weekDecision';
import { WeekDecisionPanel } from './WeekDecisionPanel';
import { WeekPicker } from './WeekPicker';

interface ProgressPanelsProps {
  state: ProgressState;
  onPickWeek: (weekKey: string) => void;
  setDetailMode: (mode: DetailMode | null) => void;
}

/** What the overview opens, but for the weekly report. */
export function ProgressPanels({ state, onPickWeek, setDetailMode }: ProgressPanelsProps) {
  // Can be null before the first weeks are in, and is passed on as it is to the picker, the
  // decision, the response and the week's facts.
  const { selectedWeek } = state;
  // Each `name` is what `open` is called with, so renaming one means changing its callers too. The
  // decision is described from the same three values as on the overview's card, which keeps card
  // and panel in agreement.
  return (
    <>
      <ProgressPanel name="history" title="История по неделям">
        <WeekPicker weeks={state.weeklyHistory} selected={selectedWeek} onPick={onPickWeek} />
      </ProgressPanel>
      <ProgressPanel name="decision" title="Решение системы">
        <WeekDecisionPanel
          decision={describeWeekDecision(selectedWeek, state.appliedDossier, state.weeklyDecision)}
          detailMode={state.detailMode}
          setDetailMode={setDetailMode}
        />
      </ProgressPanel>
      <ProgressPanel name="response" title="Отклик тела">
        <BodyResponsePanel period={weekRangeText(selectedWeek)} response={bodyResponseCard(state)} />
      </ProgressPanel>
      <ProgressPanel name="body" title="Замеры и динамика">
        <BodyPanel {...state} />
      </ProgressPanel>
      <ProgressPanel name="week" title="Факты недели">
        <ActualWeekPreview week={selectedWeek} />
        <TrendsBlock trends={state.trends} />
      </ProgressPanel>
    </>
  );
}
