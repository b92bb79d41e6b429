/** A day's log has two lists, the plan's and the ration builder's, and an answer may speak for one of them only. */
import { roundTo } from '../numbers';
import { type JsonRecord, readLenientNumber, readRecord, readRecords, readText } from '../read';
import {
  NUTRITION_LOG_SCOPE_PLAN_DAY,
  NUTRITION_LOG_SCOPE_RATION_BUILDER,
  type NutritionDayLog,
  type NutritionLogScope,
} from './dayLog';
import { isPlanDayItem } from './loggedItems';
import { macrosBy } from './macros';

export const LOG_LISTS: NutritionLogScope[] = [
  NUTRITION_LOG_SCOPE_PLAN_DAY,
  NUTRITION_LOG_SCOPE_RATION_BUILDER,
];

const listOf = (item: JsonRecord) =>
  isPlanDayItem(item) ? NUTRITION_LOG_SCOPE_PLAN_DAY : NUTRITION_LOG_SCOPE_RATION_BUILDER;

const itemsIn = (log: NutritionDayLog, list: NutritionLogScope) =>
  readRecords(log.items).filter((item) => listOf(item) === list);

/** The lists that an answer speaks for. Some requests for one list are answered with the whole day. */
export function listsIn(answer: NutritionDayLog, asked?: NutritionLogScope | '' | null): NutritionLogScope[] {
  const isWhole = (list: NutritionLogScope) =>
    readRecords(answer.items).some((item) => listOf(item) !== list);
  return !asked || isWhole(asked) ? LOG_LISTS : [asked];
}

/**
 * The day with that list as the answer has it. Its revision and nutrient summaries were worked out by the service
 * for the day as it was, so they go when the list has changed.
 */
export function withList(
  day: NutritionDayLog,
  list: NutritionLogScope,
  answer: NutritionDayLog,
): NutritionDayLog {
  const isSameRevision = readText(answer.revision) !== '' && answer.revision === day.revision;
  if (isSameRevision || JSON.stringify(itemsIn(day, list)) === JSON.stringify(itemsIn(answer, list)))
    return day;

  const items = LOG_LISTS.flatMap((other) => itemsIn(other === list ? answer : day, other));
  const totals = macrosBy((name) =>
    roundTo(
      items.reduce((sum, { macros }) => sum + (readLenientNumber(readRecord(macros)[name]) ?? 0), 0),
      2,
    ),
  );
  return { user_id: day.user_id, ymd: day.ymd, items, totals };
}
