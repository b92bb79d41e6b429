/*
 * Builds one viewer's version of a family week on top of the common week payload. Two calendars
 * meet here: the week and its days come from the owner's plan, while workouts and strategies come
 * from the viewer's own, and the calendar day joins them. Strategies are worked out day by day,
 * merged into segments, and then summed up for the whole week.
 */
import type { LocalDay } from '@/lib/localDay';
import type { Member } from '../member';
import { planDateOf } from '../plan/planCalendar';
import { strategyIdOf } from '../plan/planPayload';
import { hasPlan } from '../plan/planWeeks';
import { workoutOf } from '../plan/trainingLog';
import { weeklyCheckinsOf } from '../plan/weekTurn';
import type { Family } from './family';
import { familyDaysPayload, familyMealPayload, familyWeekFacts } from './familyWeekPayload';
import { portionItemsPayload } from './portionPayload';

const ADAPTIVE = {
  strategy_mode: 'adaptive_from_weekly_checkin',
  state: 'applied',
  display_mode: 'adaptive',
};
const CONTINUED = {
  strategy_mode: 'conservative_continuation',
  state: 'continuation',
  display_mode: 'conservative',
};

const ownDateOf = (viewer: Member, day: LocalDay) => (hasPlan(viewer) ? planDateOf(viewer, day) : null);

function strategyOn(viewer: Member, day: LocalDay) {
  // A day without a date in the viewer's own plan has no week index. Such days share one id, so
  // neighbours merge into one segment, and "pending" overrides the state spread before it.
  const weekIndex = ownDateOf(viewer, day)?.weekIndex;
  if (weekIndex === undefined) {
    return { viewer_plan_revision_id: 'strategy_none', ...CONTINUED, state: 'pending' };
  }
  // A check-in for the week before makes a week adaptive: week 3 looks for the check-in of week 2,
  // and its id ends in _w3.
  return {
    // Two weeks can share a strategy's id and differ in their mode, which the app refuses.
    viewer_plan_revision_id: `${strategyIdOf(viewer, weekIndex)}_w${weekIndex}`,
    ...(weeklyCheckinsOf(viewer).has(weekIndex - 1) ? ADAPTIVE : CONTINUED),
  };
}

/** A viewer whose own plan began on another weekday has two of their weeks within one of the family's. */
function strategySegments(viewer: Member, days: LocalDay[]) {
  // Days must come in calendar order, as only the last segment can grow. If the viewer's week
  // turns on the fourth day, days 1 to 3 and 4 to 7 form two segments, both ends included.
  const segments: (ReturnType<typeof strategyOn> & { start_ymd: LocalDay; end_ymd: LocalDay })[] = [];
  for (const day of days) {
    const strategy = strategyOn(viewer, day);
    const last = segments.at(-1);
    if (last?.viewer_plan_revision_id === strategy.viewer_plan_revision_id) last.end_ymd = day;
    else segments.push({ start_ymd: day, end_ymd: day, ...strategy });
  }
  return segments;
}

/**
 * An empty list also gives "mixed", since its set has size 0.
 */
const commonValue = (values: string[]) => (new Set(values).size === 1 ? values[0] : 'mixed');

/** The coming week as one member will live it: their own grams and their own training. */
export function targetWeekPayload(family: Family, viewer: Member, weekIndex: number) {
  // These items replace the family's sums with the viewer's grams. Shared food keeps its
  // item_index from the shared meal, which may differ from its position here.
  const days = familyDaysPayload(family, viewer, weekIndex, (meal) => ({
    ...familyMealPayload(family, meal, viewer),
    items: portionItemsPayload(family, meal, viewer),
  }));
  const segments = strategySegments(
    viewer,
    days.map(({ ymd }) => ymd),
  );
  return {
    ...familyWeekFacts(family, viewer, weekIndex),
    response_view: 'family_viewer_compact',
    response_compact: true,
    response_week_plan_scope: 'viewer_personal_schedule',
    week_plan: days.map((day) => {
      const date = ownDateOf(viewer, day.ymd);
      return { ...day, workout: date ? workoutOf(viewer, date) : undefined };
    }),
    training_transition: hasPlan(viewer)
      ? { available: true }
      : { available: false, availability: { reason_code: 'viewer_plan_missing' } },
    viewer_strategy_revision: segments.map((segment) => segment.viewer_plan_revision_id).join('+'),
    viewer_strategy_segments: segments,
    viewer_strategy_state: commonValue(segments.map(({ state }) => state)),
    viewer_strategy_display_mode: commonValue(segments.map((segment) => segment.display_mode)),
  };
}
