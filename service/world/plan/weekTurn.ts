import { memberPart, type Member } from '../member';
import type { Profile } from '../profile';
import { dayAt, LAST_DAY_INDEX, planDateOf, planToday, weekKeyOf } from './planCalendar';
import { settingsOf } from './planWeeks';

interface WeeklyCheckin {
  /** Chosen for the weeks that follow. */
  trainingDays?: number[];
}

const weeksBefore = (weekIndex: number) => Array.from({ length: weekIndex }, (_, index) => index);
const weekEnd = (member: Member, weekIndex: number) => dayAt(member, { weekIndex, dayIndex: LAST_DAY_INDEX });

/** By the index of the week they cover. Nobody enters the world with a check-in owed. */
export const weeklyCheckinsOf = memberPart('weeklyCheckins', (member) => {
  const finished = weeksBefore(planDateOf(member, member.world.firstDay)?.weekIndex ?? 0);
  return new Map<number, WeeklyCheckin>(finished.map((weekIndex) => [weekIndex, {}]));
});

/** The weeks before that one which were checked in, ascending. They decide its strategy. */
export function checkedInBefore(member: Member, weekIndex: number): number[] {
  return weeksBefore(weekIndex).filter((earlier) => weeklyCheckinsOf(member).has(earlier));
}

/** A choice made at a check-in holds for the next week; otherwise the profile's days do. */
export function trainingDaysOf(member: Member, weekIndex: number): number[] {
  return weeklyCheckinsOf(member).get(weekIndex - 1)?.trainingDays ?? settingsOf(member).trainingDays;
}

/** The profile as the app reads it: with the days of the running week, also when a check-in has chosen them. */
export function withDaysInForce(member: Member, profile: Profile): Profile {
  const chosen = weeklyCheckinsOf(member).get(planToday(member).weekIndex - 1)?.trainingDays;
  if (!chosen) return profile;
  return { ...profile, goal: { ...profile.goal, training_days_pref: chosen.join(',') } };
}

/** The profile has been given other days since. Past weeks keep theirs. */
export function forgetChosenTrainingDays(member: Member) {
  const { weekIndex } = planToday(member);
  for (const [coveredWeek, checkin] of weeklyCheckinsOf(member)) {
    if (coveredWeek >= weekIndex - 1) checkin.trainingDays = undefined;
  }
}

function checkinTarget(member: Member, kind: 'current_week_due' | 'previous_week_debt', weekIndex: number) {
  const end = weekEnd(member, weekIndex);
  const start = weekKeyOf(member, weekIndex);
  return { kind, week_index: weekIndex, week_start_ymd: start, week_end_ymd: end, date_ymd: end };
}

/** What is due is always told of today; the end and the next week are those of the week asked for. */
export function weekTransitionPayload(member: Member, weekIndex: number) {
  const checkins = weeklyCheckinsOf(member);
  const today = planToday(member);
  const isLastDay = today.dayIndex === LAST_DAY_INDEX;
  const owedWeek = weeksBefore(today.weekIndex).find((earlier) => !checkins.has(earlier));
  const debt = owedWeek === undefined ? null : checkinTarget(member, 'previous_week_debt', owedWeek);
  const isSent = checkins.has(today.weekIndex);
  const isDue = isLastDay && !isSent && !debt;
  const isNextUnlocked = checkins.has(weekIndex);
  return {
    source: 'week_transition_resolver',
    checkin_state_contract_version: 1,
    is_last_day: isLastDay,
    week_end_ymd: weekEnd(member, weekIndex),
    plan_today_day_index: today.dayIndex,
    needs_weekly_checkin: isDue,
    missed_weekly_checkin: debt !== null,
    has_current_weekly_checkin: isSent,
    has_current_weekly_unlock: isSent,
    committed_weekly_dates: checkedInBefore(member, today.weekIndex + 1).map((week) => weekEnd(member, week)),
    weekly_checkin_target: isDue ? checkinTarget(member, 'current_week_due', today.weekIndex) : debt,
    weekly_debt: debt,
    next_week_plan: {
      available: isNextUnlocked,
      week_index: weekIndex + 1,
      week_start_ymd: weekKeyOf(member, weekIndex + 1),
      strategy_mode: isNextUnlocked ? 'adaptive_from_weekly_checkin' : 'conservative_continuation',
      reason_codes: [],
    },
  };
}
