/*
 * Takes a food out of the places of the week where it stands. A submit checks the right to do so,
 * turns the target into a list of places, settles whose plan is meant and sends the usable places
 * through `sendInTurn`; then it closes the panel, reloads in the background and reports the count.
 * The `work` field of the shared state covers the whole run, so a second press meanwhile does
 * nothing. After a wait, state is written only if the account is still the one that pressed.
 */
import { refusalText } from '@/lib/failureText';
import { errorFields, log } from '@/lib/log';
import { applyMealItemRemoveToPlan } from '@/lib/planMeals/patchApplyClient';
import { makeMealItemRemoveApplyRequestId } from '@/lib/planMeals/patchRequestIds';
import { firstTextAt, type JsonRecord, readPath, readRecord } from '@/lib/read';
import { alerts } from '@/platform/alerts';
import type { FoodReplacementTarget } from '../planTab';
import { reloadInBackground, sendInTurn } from './followUps';
import { sourcesOf } from './replacementTarget';
import { type ReplacementContext, weekOf } from './submission';
import { firstGiven, givenNumber, givenText } from './writtenFood';

const MAX_REQUEST_ID_LENGTH = 128;

/** The last place first, so that no removal moves the index of a later one. */
export function foodReplacementRemoveSources(target: FoodReplacementTarget) {
  const { dayIndex, mealIndex, itemIndex, oldFoodId, oldGrams } = target;
  const own = { food_id: oldFoodId, grams: oldGrams };
  const sources = sourcesOf(target, target.familySourcesToReplace);
  // The filter has to come before the map, since `givenNumber` would turn an unreadable day into
  // 0: a source with the day "abc" is dropped here instead of being sent as day 0. A source
  // without a day takes the target's. Of the places (day 1, meal 0, item 2), (3, 1, 0) and (3, 1,
  // 4), the sort puts (3, 1, 4) first and (1, 0, 2) last.
  return (sources.length > 0 ? sources : [own])
    .filter((source) => Number.isFinite(Number(firstGiven(readPath(source, 'day_index'), dayIndex))))
    .map((source: JsonRecord) => ({
      ymd: givenText(source.ymd).slice(0, 10) || null,
      day_index: givenNumber(source.day_index, dayIndex),
      meal_index: givenNumber(source.meal_index, mealIndex),
      item_index: givenNumber(source.item_index, itemIndex),
      meal_slot: givenText(source.meal_slot, source.slot) || null,
      food_id: givenText(source.plan_food_id, source.source_food_id, source.food_id, oldFoodId),
      old_grams: givenNumber(source.plan_grams, source.source_grams, source.grams, oldGrams),
    }))
    .sort(
      (one, other) =>
        other.day_index - one.day_index ||
        other.meal_index - one.meal_index ||
        other.item_index - one.item_index,
    );
}

export function createRemoval({ tab, shopping, state, close, mayEditFamilyList }: ReplacementContext) {
  function canRemoveFoodReplacementTarget(target: FoodReplacementTarget | null): boolean {
    return target?.mode === 'week' || (target?.mode === 'family_base' && mayEditFamilyList());
  }

  /** A family's shared food is taken out of its head's plan. */
  function ownerOf({ mode }: FoodReplacementTarget): string {
    const { activeUserIdForNutrition, apiPlan, profile, familyState } = tab.get();
    if (mode !== 'family_base') return activeUserIdForNutrition;
    const headId = firstTextAt(familyState, 'family.group.owner_user_id');
    return givenText(headId, apiPlan?.user_id, profile?.basic.user_id, profile?.user_id);
  }

  async function submitFoodReplacementRemove() {
    const { target, work } = state.get();
    if (!target || work) return;
    const refuse = (text: string) => alerts.show('Удаление недоступно', text);
    if (!canRemoveFoodReplacementTarget(target))
      return refuse('Общий продукт может удалить только глава группы, в семейном списке.');
    const places = foodReplacementRemoveSources(target);
    if (places.length === 0) return refuse('Не найдено мест недели, где этот продукт можно удалить.');
    const user_id = ownerOf(target);
    // Written as a negated comparison so that a weight that is absent or NaN is refused as well as
    // 0.
    if (!user_id || !(tab.planRequestFields().weight_kg > 0))
      return state.patch({ errorText: 'Не хватает пользователя или веса профиля.' });

    const isSameAccount = tab.holdAccount();
    state.patch({ work: 'removing', errorText: '' });
    try {
      await removeFrom(places, target, user_id, isSameAccount);
    } catch (error) {
      // Awaited, so that `work` stays set until the plan has been refreshed for a meal that was
      // already confirmed.
      if (isSameAccount()) await tellFailure(error);
    } finally {
      if (isSameAccount()) state.patch({ work: null });
    }
  }

  async function removeFrom(
    places: ReturnType<typeof foodReplacementRemoveSources>,
    target: FoodReplacementTarget,
    user_id: string,
    isSameAccount: () => boolean,
  ) {
    // `week_key` is split off so that the spread below does not send it; the key from `weekOf`
    // goes into the request id alone.
    const { week_key: _forIdsOnly, ...member } = tab.planRequestFields();
    const { week_key, week_index, planner } = weekOf({ tab, shopping });
    const withShopping = shopping.get().isWeeklyProductsOpen;
    const reload = (count: number) =>
      void reloadInBackground(
        { tab, shopping, withFamilyWeek: target.mode === 'family_base', withShopping },
        'FOOD_REMOVE_BACKGROUND_RELOAD_DONE',
        { mode: target.mode, count, withShopping },
      );
    // Positions are given before the filter, so they count all places: if the second of three has
    // 0 grams, the ids are built with 0 and 2.
    const sendable = places
      .map((place, position) => ({ place, position }))
      .filter(({ place }) => place.food_id && place.old_grams > 0);
    // Thrown, not returned, so that it reaches `tellFailure` and the user sees it like a failed
    // request.
    if (sendable.length === 0) throw new Error('Не найдено подходящих позиций для удаления.');

    const answers = await sendInTurn(
      sendable,
      isSameAccount,
      ({ place, position }) => {
        const id = makeMealItemRemoveApplyRequestId({
          ...place,
          plan_id: member.plan_id,
          week_key: week_key?.slice(0, 10),
          week_index,
        });
        // The order of the spreads matters: the place and the `user_id` passed in override fields
        // of the same name in `member`.
        return applyMealItemRemoveToPlan({
          ...member,
          ...place,
          user_id,
          week_index,
          planner,
          request_id: `${id}:${position}`.slice(0, MAX_REQUEST_ID_LENGTH),
          rebalance_other_unconfirmed_meals: true,
        });
      },
      reload,
    );
    if (!isSameAccount()) return;
    close();
    reload(answers.length);
    alerts.show(
      'Продукт удалён',
      `Удалено мест в неделе: ${answers.length}. Остальные неподтверждённые приёмы пересчитаны.`,
    );
  }

  async function tellFailure(error: unknown) {
    const { status, code, detail } = readRecord(error);
    const reason = givenText(code, readPath(detail, 'code'));
    if (reason === 'meal_already_confirmed' || (status === 409 && reason.includes('confirmed'))) {
      alerts.show('Приём уже подтверждён', 'Подтверждённую еду нельзя удалить из плана.');
      // A failed refresh is only logged. This already runs inside the caller's catch, so a
      // rejection here would escape from the submit.
      await tab
        .refreshPlan({ afterWrite: true })
        .catch((failure: unknown) => log.warn('The plan was not loaded', errorFields(failure)));
    } else if (reason === 'remove_item_would_empty_meal') {
      alerts.show(
        'Удаление недоступно',
        'Этот продукт единственный в приёме пищи. Сначала замени его на другой продукт.',
      );
    } else {
      const errorText = refusalText(error, 'Не удалось удалить продукт.');
      state.patch({ errorText });
      alerts.show('Ошибка удаления', errorText);
    }
  }

  return { canRemoveFoodReplacementTarget, submitFoodReplacementRemove };
}
