import { daysBetween, readLocalDay } from '@/lib/localDay';
import { firstYmd, planDayYmd } from '@/lib/plan/planDay';
import { readText } from '@/lib/read';
import { _isTrainingDoneForDay } from '@/lib/training/trainingDone';
import { isPlanDayFoodFullyConfirmed } from '../../food/foodWindow';
import { type RollingPlanDay, selectRollingPlanWindow } from '../../nextWeek/rollingWindow';
import type { DayRow, PlanTabState } from '../../state/planTabState';
import { isNextWeekRow, trainingDayIndexOf } from '../../state/weekRows';
import { displayDayNumber } from '../../workout/planWeekIndex';
import { isPlannedTrainingAction } from '../../workout/workoutKind';
import { planShortDateLabel, ymdAfter } from '../planDates';

export interface DayCellValues {
  id: string;
  row: DayRow;
  ymd: string;
  title: string;
  dateLabel: string;
  spoken: string;
  isToday: boolean;
  isPreview: boolean;
  isExpanded: boolean;
  /** "complete" offers today's training to be ticked off. */
  mark: 'complete' | 'done' | null;
}

export function dayCellsOf(state: PlanTabState): DayCellValues[] {
  const anchor = firstYmd(state.confirmableYmd, state.openDay?.ymd, state.selectedYmd);
  return selectRollingPlanWindow(state.shownRows, anchor).map((day) => dayCellOf(state, day));
}

function dayCellOf(state: PlanTabState, { day: row, sourceIndex: position }: RollingPlanDay): DayCellValues {
  const plan = state.apiPlan;
  const baseYmd = firstYmd(plan?.week_start_ymd, plan?.plan_start_ymd, state.planStartYmd);
  const ymd = planDayYmd(row) || ymdAfter(baseYmd, position);
  // By date, not by place: a family's coming week can stand here alone while the plan is still of the last one. And
  // a family counts its own days, as Today does, whenever the member's plan began.
  const counted = (state.isFamilyView && state.familyWeek) || plan;
  const weekStart = readLocalDay(counted?.week_start_ymd);
  const day = readLocalDay(ymd);
  const title = `Д${displayDayNumber(counted, weekStart && day ? daysBetween(weekStart, day) : position)}`;
  const dateLabel = ymd && planShortDateLabel(ymd);

  const isThisWeek = !isNextWeekRow(row);
  const isToday = ymd !== '' && ymd === state.confirmableYmd;
  const isPreview = row.conservative_strategy_preview === true;
  const isTrainingDone =
    isThisWeek && _isTrainingDoneForDay(plan?.training_state, trainingDayIndexOf(plan, row) ?? position, ymd);
  const isFoodConfirmed = isThisWeek && isPlanDayFoodFullyConfirmed(row, state.weekLogs[ymd]);
  const canComplete = isToday && isThisWeek && !isTrainingDone && isPlannedTrainingAction(row.workout);

  const spoken = [
    title,
    dateLabel,
    isToday && 'сегодня',
    isPreview && 'превью',
    isTrainingDone && 'тренировка выполнена',
    isFoodConfirmed && 'питание отмечено',
  ];
  return {
    id: `day_w${readText(row.week_index ?? plan?.week_index ?? 0)}_di${position}_${ymd || 'no_ymd'}`,
    row,
    ymd,
    title,
    dateLabel,
    spoken: spoken.filter(Boolean).join(', '),
    isToday,
    isPreview,
    isExpanded: ymd !== '' && ymd === state.openDay?.ymd,
    mark: canComplete ? 'complete' : isTrainingDone || isFoodConfirmed ? 'done' : null,
  };
}
