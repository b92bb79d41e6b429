/*
 * Builds the top of the plan tab out of one state object: a subtitle of week range and goal, the
 * day's figures, and a rail of shortcuts. It keeps no state, so each part changes as soon as the
 * tab's state does.
 */
import type { PlanTabState } from '../../state/planTabState';
import type { TrainingWeekLogic } from '../../workout/trainingWeekLogic';
import { weekRangeOf } from '../planDates';
import { HeroBlock } from './HeroBlock';
import { goalLineOf } from './heroFigures';
import { PlanTitle } from './PlanTitle';
import { QuickRail } from './QuickRail';

/** Without a plan the days are stand-ins, whose meals are not the member's. */
const UNKNOWN_STRUCTURE = { mealsPerDay: null, windowHours: null, eatingWindowLabel: '' };

/**
 * The rail gets the family's week in the family view and null otherwise, which makes the kitchen
 * link use the member's own plan.
 */
export function PlanHeader({ state, weekLogic }: { state: PlanTabState; weekLogic: TrainingWeekLogic }) {
  const { apiPlan, profile, shownRows, planStartYmd } = state;
  return (
    <>
      <PlanTitle subtitle={`${weekRangeOf(shownRows, apiPlan, planStartYmd)} · ${goalLineOf(profile)}`} />
      <HeroBlock
        summary={state.daySummary}
        mealStructure={apiPlan ? state.mealStructure : UNKNOWN_STRUCTURE}
        modeLine={`Режим: ${weekLogic.title || weekLogic.subtitle}`}
      />
      <QuickRail
        plan={apiPlan}
        profile={profile}
        familyState={state.familyState}
        familyWeek={state.isFamilyView ? state.familyWeek : null}
        strengthAction={state.strengthAction}
      />
    </>
  );
}
