/*
 * Merges the route and the stored snapshot into the one set of inputs that the editor derives
 * from. The route wins field by field, and the snapshot fills what the route leaves empty. The
 * reader is memoized by snapshot and its parsers by their text, so unchanged fields keep the same
 * parsed objects when a snapshot arrives.
 */
import { addressDay, addressNumber, addressText } from '@/lib/addressValues';
import type { AutoPlanRouteParams } from '@/lib/autoPlan/handOff';
import {
  hasParamText,
  parseJsonObjectParam,
  readSlotParam,
  snapshotCacheParam,
} from '@/lib/autoPlan/routeValues';
import { memoize } from '@/lib/memoize';
import { macrosBy } from '@/lib/nutrition/macros';
import type { Macros } from '@/lib/nutrition/per100';
import type { JsonRecord } from '@/lib/read';
import { parseDayMealsSnapshot } from '../draft/dayDrafts';
import { parseSnapshotItems } from '../draft/snapshotItems';
import type { EditorRoute, HandedInputs } from './editorState';
import { parseHandedContext } from './handedContext';

type Field = keyof AutoPlanRouteParams;

/** No day's target in kcal or grams comes near it. */
const HIGHEST_TARGET = 50_000;

/** Empty when the route lacks it. */
export const routeText = (route: EditorRoute, field: Field) => addressText(route[field]);

/**
 * The four targets stand or fall together: 2000 kcal with 150, 0 and 200 grams gives null, since
 * one zero spoils the set.
 */
export function validDayTargets(targets: Macros): Macros | null {
  return Object.values(targets).every((value) => value > 0) ? targets : null;
}

/** Each text is parsed once, so the arrival of a snapshot that only repeats the route changes nothing. */
export function createInputReader(route: EditorRoute): (snapshot: JsonRecord | null) => HandedInputs {
  // These caches belong to one reader, so editors do not share them. The targets go in as four
  // numbers, which compare by value where a newly built object would not.
  const parse = {
    items: memoize(parseSnapshotItems),
    dayMeals: memoize(parseDayMealsSnapshot),
    contract: memoize(parseJsonObjectParam),
    context: memoize(parseHandedContext),
    hint: memoize(parseJsonObjectParam),
    targets: memoize((kcal: number, protein: number, fat: number, carbs: number) =>
      validDayTargets({ kcal, protein, fat, carbs }),
    ),
  };

  return memoize((snapshot) => {
    // An empty route text counts as missing, hence || and not ??. A route with a day but no meal
    // title takes the title from the snapshot.
    const input = (field: Field) => routeText(route, field) || (snapshotCacheParam(snapshot, field) ?? '');
    const [items, dayMeals] = [input('items_snapshot'), input('day_meals_snapshot')];
    // A day target without a usable number becomes 0 below, which makes validDayTargets drop the
    // whole set.
    const target = (field: Field) => addressNumber(input(field), HIGHEST_TARGET);
    const { kcal, protein, fat, carbs } = macrosBy((name) => target(`day_target_${name}`) ?? 0);
    // The key is read from the route alone, because it must be known before the snapshot it finds
    // can be opened.
    return {
      snapshotKey: routeText(route, 'snapshot_key'),
      ymd: addressDay(input('ymd')) ?? '',
      familyPlan: input('require_snapshot') === '1',
      openedSlot: readSlotParam(input('meal_slot')) || 'breakfast',
      openedTitle: input('meal_title').trim(),
      openedTargetKcal: target('meal_target_kcal'),
      openedItems: parse.items(items),
      dayMeals: parse.dayMeals(dayMeals),
      hasHandOff: hasParamText(items) || hasParamText(dayMeals),
      routeDayTargets: parse.targets(kcal, protein, fat, carbs),
      handedContract: parse.contract(input('remaining_rebalance_contract')),
      handedApplyContext: parse.context(input('remaining_rebalance_context')),
      handedHint: parse.hint(input('remaining_day_hint')),
    };
  });
}
