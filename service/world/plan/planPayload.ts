import { fnv1a } from '@/lib/hash';
import { manualTargetsPayload } from '../coaching/targets';
import type { Member } from '../member';
import { personalOffersPayload } from '../offers/restOfDay';
import { weeklyStatusPayload } from '../progress/verdict';
import { dayMealsPayload } from './mealPayload';
import { slotsFor } from './menu';
import { dayAt, DAY_INDICES, planToday, weekKeyOf } from './planCalendar';
import type { PlanSettings } from './planSettings';
import { settingsOf, weekMeals } from './planWeeks';
import { rampInWeeks } from './sessions';
import { trainingPatchesPayload } from './substitutions';
import { trainingStatePayload, workoutOf } from './trainingLog';
import { checkedInBefore, trainingDaysOf, weekTransitionPayload } from './weekTurn';

export type PlanPayload = ReturnType<typeof planPayload>;

/** Names what the week was built from, so it changes only with that. */
export function strategyIdOf(member: Member, weekIndex: number): string {
  const basis = JSON.stringify([member.planStartDay, settingsOf(member), checkedInBefore(member, weekIndex)]);
  return `strategy_${fnv1a(basis).toString(16)}`;
}

function daysPayload(member: Member, weekIndex: number, { targets }: PlanSettings) {
  return weekMeals(member, weekIndex).map((meals, dayIndex) => {
    const workout = workoutOf(member, { weekIndex, dayIndex });
    return {
      ymd: dayAt(member, { weekIndex, dayIndex }),
      day_index: dayIndex,
      week_index: weekIndex,
      ...dayMealsPayload(meals),
      nutrition_targets: { daily: targets },
      workout,
      workout_title: workout.title,
    };
  });
}

function settingsPayload(settings: PlanSettings, trainingDays: number[]) {
  return {
    goal: settings.goal,
    weight_kg: settings.weightKg,
    days_per_week: settings.equipment === 'none' ? 0 : trainingDays.length,
    experience: settings.experience,
    equipment: settings.equipment,
    returning: settings.returning,
    ramp_in_weeks: rampInWeeks(settings),
    food_style: 'standard',
    meal_structure: {
      meals_per_day: settings.mealsPerDay,
      meal_slots: slotsFor(settings),
      eating_window: settings.eatsIn8Hours ? '16_8' : 'normal',
      window_hours: settings.eatsIn8Hours ? 8 : undefined,
    },
    nutrition_targets: { daily: settings.targets },
  };
}

const manualTargets = (member: Member, weekIndex: number) =>
  manualTargetsPayload(
    member,
    DAY_INDICES.map((dayIndex) => dayAt(member, { weekIndex, dayIndex })),
  );

function checkinContextPayload(member: Member) {
  const { kind, title, steps, items } = workoutOf(member, planToday(member));
  const hasTraining = items.length > 0;
  return {
    ymd: member.world.clock.today(),
    version: 1,
    training_mode: hasTraining ? kind : 'walk_only',
    has_planned_training: hasTraining,
    workout: { kind, title },
    walking: { target_steps: steps },
    strength_separate: false,
  };
}

/** The body of both plan routes. The same state always gives the same text. */
export function planPayload(member: Member, weekIndex: number, view = 'mobile_plan') {
  const settings = settingsOf(member);
  const today = planToday(member);
  const serverToday = member.world.clock.today();
  const strategyId = strategyIdOf(member, weekIndex);
  const weekKey = weekKeyOf(member, weekIndex);
  const days = daysPayload(member, weekIndex, settings);
  const transition = weekTransitionPayload(member, weekIndex);
  return {
    user_id: member.userId,
    plan_id: `plan_${member.userId}`,
    plan_revision_id: strategyId,
    plan_revision: { id: strategyId },
    planner_meta: { planner: 'v2' },
    response_view: view,
    current_revision: member.personalRevision,
    personal_inventory_mutation_contract: { version: 1, base_revision: member.personalRevision },

    plan_phase: member.planStartDay ? 'active' : 'prestart',
    plan_start_ymd: member.planStartDay ?? undefined,
    server_today_ymd: serverToday,
    plan_today_day_index: today.dayIndex,
    auto_week_index: today.weekIndex,
    week_index: weekIndex,
    week_start_ymd: weekKey,
    week_key: weekKey,

    ...settingsPayload(settings, trainingDaysOf(member, weekIndex)),
    manual_nutrition_targets: manualTargets(member, weekIndex),
    week_plan: days,
    training_plan_patches: trainingPatchesPayload(member, days),
    training_state: trainingStatePayload(member, weekIndex),

    daily_checkin_context: checkinContextPayload(member),
    week_transition: transition,
    needs_weekly_checkin: transition.needs_weekly_checkin,
    weekly_status: weeklyStatusPayload(member),
    next_week_preview: null,
    next_week_preview_lazy: false,
    next_week_plan: null,
    next_week_plan_lazy: true,
    next_training_days_pref: trainingDaysOf(member, weekIndex + 1),

    ...personalOffersPayload(member, weekIndex),
  };
}
