import { createStore } from '@/lib/createStore';
import { failureText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { clamp } from '@/lib/numbers';
import { getProfileUserId, getProfileWeightKg } from '@/lib/plan/planQuery';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { getFullProfile } from '@/lib/profile/profileStore';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import type { LibraryAddress } from '../library/libraryAddress';
import type { RecipeBody } from '../recipes/recipe';
import { makeNutritionRecipeRequestId } from '../recipes/recipesClient';
import {
  applySoupModeWeek,
  getSoupModeWeek,
  MOST_PORTIONS,
  type NamedWeek,
  saveSoupModeWeek,
  USUAL_PORTIONS,
} from './soupModeClient';
import { trainingFields } from './trainingFields';

const TITLE = 'Суп на неделю';
const APPLIED = {
  kind: 'success',
  text: 'Суп включён в неделю. План обновится после возврата или перезагрузки.',
} as const;
const TOO_LATE = {
  kind: 'info',
  text: 'Суп для этой недели уже включён. Выбор и порции нельзя изменить.',
} as const;

export type SoupWeek = ReturnType<typeof createSoupWeek>;

export function createSoupWeek(address: LibraryAddress) {
  const { weekKey, weekIndex, planner } = address;
  const week: NamedWeek | null = weekKey && { week_key: weekKey, week_index: weekIndex };
  const state = createStore({
    userId: address.userId,
    weightKg: address.weightKg ?? 0,
    /** A choice has been saved. */
    isEnabled: false,
    /** The week has been rebuilt with it. */
    isLocked: false,
    soupId: '',
    portions: USUAL_PORTIONS,
    isAsking: false,
    isLoading: false,
    isBusy: false,
    message: null as { kind: 'success' | 'info' | 'error'; text: string } | null,
  });
  const loads = createNewestRun();
  const withSaveId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('soup_save'));
  const withApplyId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('soup_apply'));
  let profile: unknown = null;

  async function loadProfile() {
    profile = await getFullProfile().catch(() => null);
    state.patch({
      userId: address.userId || getProfileUserId(profile),
      weightKg: address.weightKg || getProfileWeightKg(profile),
    });
  }

  async function load(soups: RecipeBody[]) {
    if (!week || state.get().isBusy) return;
    const run = loads.begin();
    state.patch({ isLoading: true, message: null });
    try {
      const { soupId, portions, ...standing } = await getSoupModeWeek(week, { signal: run.signal });
      if (!run.isCurrent()) return;
      // What the member is being asked to confirm must not change under the question.
      const isChoosing = state.get().isAsking && !standing.isLocked;
      state.patch({ ...standing, ...(!isChoosing && { soupId: soupId || (soups[0]?.id ?? ''), portions }) });
    } catch (error) {
      if (!run.isCurrent()) return;
      const text = failureText(error, 'Не удалось загрузить настройку супов на неделю.');
      state.patch({ message: { kind: 'error', text } });
    }
    state.patch({ isLoading: false });
  }

  /** Tells the member when the soup can't be put into the week. */
  function mayChoose(soupId: string): boolean {
    const { userId, weightKg, isLocked } = state.get();
    const lack =
      (!soupId && 'Выбери суп.') ||
      (!week && 'Открой «Моя кухня» из плана недели, чтобы выбрать активную неделю.') ||
      (!(userId && weightKg > 0) && 'Не хватает профиля пользователя или веса.');
    if (lack) alerts.show(TITLE, lack);
    else if (isLocked) state.patch({ message: TOO_LATE });
    return !lack && !isLocked;
  }

  function requestSoupForWeek(soupId: string) {
    if (mayChoose(soupId)) state.patch({ soupId, isAsking: true });
  }

  async function saveAndApply(named: NamedWeek) {
    const { soupId, portions, userId, weightKg } = state.get();
    const choice = { ...named, soupId, portions };
    const { isEnabled } = await withSaveId(choice, (request_id) =>
      saveSoupModeWeek({ ...choice, request_id }, { userId }),
    );
    state.patch({ isEnabled });
    const request = { user_id: userId, week_index: weekIndex, weight_kg: weightKg, planner };
    await withApplyId(choice, (request_id) =>
      applySoupModeWeek({ ...request, ...trainingFields(profile, address.goal), request_id }, { userId }),
    );
  }

  async function confirmSoupForWeek() {
    const { soupId, userId, isBusy } = state.get();
    state.patch({ isAsking: false });
    if (isBusy || !mayChoose(soupId) || !week) return;
    const isSameMember = watchMember();
    loads.cancel();
    state.patch({ isBusy: true, isLoading: false, message: null });
    try {
      await saveAndApply(week);
      state.patch({ isLocked: true, message: APPLIED });
    } catch (error) {
      // The week may be rebuilt all the same: the answer was lost, or another phone came first.
      const actual = await getSoupModeWeek(week, { userId }).catch(() => null);
      if (actual?.isLocked) {
        state.patch({ ...actual, message: actual.soupId === soupId ? APPLIED : TOO_LATE });
      } else if (isSameMember()) {
        const text = failureText(error, 'Не удалось включить суп в неделю.');
        state.patch({ message: { kind: 'error', text } });
        alerts.show(TITLE, text);
      }
    }
    state.patch({ isBusy: false });
    if (state.get().isLocked && isSameMember()) await notePlanChanged({ userId });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    weekKey,
    loadProfile,
    load,
    stepPortions: (step: number) =>
      state.patch({ portions: clamp(state.get().portions + step, 1, MOST_PORTIONS) }),
    requestSoupForWeek,
    cancel: () => state.patch({ isAsking: false }),
    confirmSoupForWeek,
  };
}
