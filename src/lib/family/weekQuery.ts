import { numberOrZero, plannerOf } from '../api/fields';

/** Which week a read is for. Left empty it asks for the week that holds the service's today. */
export interface FamilyWeekParams {
  week_index?: number | string | null;
  /** 0: exactly the week of `week_index`. */
  auto_week?: number | string | null;
  planner?: string | null;
  debug?: number;
}

export function weekQuery(params: FamilyWeekParams) {
  return {
    week_index: numberOrZero(params.week_index),
    auto_week: numberOrZero(params.auto_week ?? 1),
    planner: plannerOf(params.planner),
    debug: numberOrZero(params.debug),
  };
}
