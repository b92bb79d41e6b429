/*
 * Describes the two kinds of plan change as data, so that one apply routine can serve both. A kind
 * brings its readiness check, the maker of its request id, a way to queue the change and a way to
 * send it directly, and the texts for each outcome. The functions within a kind belong together:
 * pairing one kind's queue with the other's check would let through a contract the queue is not
 * meant for.
 */
import { applyRecipePatchToPlan, applyRemainingMealRebalanceToPlan } from '@/lib/planMeals/patchApplyClient';
import {
  makeRecipePatchApplyRequestId,
  makeRemainingMealRebalanceApplyRequestId,
} from '@/lib/planMeals/patchRequestIds';
import {
  enqueueRecipePatchToPlanMutation,
  enqueueRemainingMealRebalanceToPlanMutation,
} from '@/lib/planMeals/personalPatchMutations';
import { firstText } from '@/lib/read';
import type { PatchKind } from './createPatchApply';
import { isRecipePatchContractReady, isRemainingMealRebalanceContractReady } from './patchContracts';

/** A meal's foods give way to those of a dish. */
export const RECIPE_PATCH: PatchKind = {
  makeRequestId: makeRecipePatchApplyRequestId,
  enqueue: enqueueRecipePatchToPlanMutation,
  send: applyRecipePatchToPlan,
  isReady: isRecipePatchContractReady,
  title: 'Блюдо',
  notReadyText: 'Для этого приёма пока нет безопасного серверного варианта применения.',
  incompleteText: 'Сервер пока не дал безопасный контракт применения этого блюда.',
  // The message warns that the foods will be replaced. A contract without a title is asked about
  // as "это блюдо", so the quotes are not left empty.
  question: ({ recipe_title }) => ({
    title: 'Применить блюдо?',
    message: `Заменить текущие продукты приёма на «${firstText(recipe_title, 'это блюдо')}»? Если план уже изменился, сервер остановит действие и попросит обновить рацион.`,
    confirm: 'Применить',
  }),
  done: ['Блюдо применено', 'Приём пищи обновлён в плане. Закупка пересчитается по обновлённой неделе.'],
  conflictText: 'Я обновлю рацион. После этого попробуй снова открыть предпросмотр блюда.',
  failedTitle: 'Не удалось применить блюдо',
};

/** The foods of a meal still ahead stay, in other amounts. */
export const REMAINING_MEAL_REBALANCE: PatchKind = {
  makeRequestId: makeRemainingMealRebalanceApplyRequestId,
  enqueue: enqueueRemainingMealRebalanceToPlanMutation,
  send: applyRemainingMealRebalanceToPlan,
  isReady: isRemainingMealRebalanceContractReady,
  title: 'Подстройка дня',
  notReadyText: 'Для этого приёма пока нет безопасного серверного расчёта.',
  incompleteText: 'Сервер пока не дал безопасный расчёт для этого приёма.',
  // Here the message promises that the foods stay and that weekly shopping is left alone, in
  // contrast to the dish, whose success text says shopping will be recalculated.
  question: ({ meal_title }) => ({
    title: 'Подстроить приём?',
    message: `Изменить граммы в «${firstText(meal_title, 'этот приём')}» под уже съеденную еду за день? Продукты останутся теми же, недельную закупку не трогаем.`,
    confirm: 'Подстроить',
  }),
  done: ['Приём подстроен', 'Я поменял только граммы уже выбранных продуктов. Недельную закупку не трогал.'],
  conflictText: 'Я обновлю рацион. После этого можно снова открыть подсказку и подстроить приём.',
  failedTitle: 'Не удалось подстроить приём',
};
