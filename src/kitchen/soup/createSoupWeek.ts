/*
 * Holds the state of one week's soup choice and carries it from question to rebuilt plan. A
 * request marks a soup as pending; the confirmation saves the setting, applies it, and counts as
 * done only when the application locks the week. Loading, choosing and confirming share one store,
 * so a load must not overwrite an open question or a running confirmation. The profile has to be
 * loaded before a choice if the address lacks the user or the weight, and it also supplies the
 * training fields sent with the apply request.
 */
import { createStore } from '@/lib/createStore';
import { refusalText } from '@/lib/failureText';
import { createNewestRun } from '@/lib/newestRun';
import { clamp } from '@/lib/numbers';
import { getProfileUserId, getProfileWeightKg } from '@/lib/plan/planQuery';
import { notePlanChanged } from '@/lib/planStore/notePlanChanged';
import { getFullProfile } from '@/lib/profile/profileStore';
import { createRequestIdKeeper } from '@/lib/requestIdKeeper';
import { watchMember } from '@/lib/session/memberTurn';
import { alerts } from '@/platform/alerts';
import type { LibraryAddress } from '../library/libraryAddress';
import { makeNutritionRecipeRequestId } from '../recipes/recipesClient';
import {
  applySoupModeWeek,
  getSoupModeWeek,
  locksWeek,
  MOST_PORTIONS,
  type NamedWeek,
  saveSoupModeWeek,
  type SoupModeRecipe,
  type SoupModeWeekApplication,
  type SoupModeWeekSetting,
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

type StoredWeek = Awaited<ReturnType<typeof getSoupModeWeek>>;

export type SoupWeek = ReturnType<typeof createSoupWeek>;

export function createSoupWeek(address: LibraryAddress) {
  const { weekKey, weekIndex, planner } = address;
  // Without a week key there is no week: loading does nothing and choosing is refused with an
  // alert.
  const week: NamedWeek | null = weekKey && { week_key: weekKey, week_index: weekIndex };
  const state = createStore({
    userId: address.userId,
    weightKg: address.weightKg ?? 0,
    soupSetting: null as SoupModeWeekSetting | null,
    soupApplication: null as SoupModeWeekApplication | null,
    selectedSoupId: '',
    /** The soup that the member is being asked about. */
    pendingSoupId: '',
    mealsPerWeek: USUAL_PORTIONS,
    soupWeekLoading: false,
    soupBusy: false,
    soupMessage: null as { kind: 'success' | 'info' | 'error'; text: string } | null,
  });
  const loads = createNewestRun();
  const withSaveId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('soup_save'));
  const withApplyId = createRequestIdKeeper(() => makeNutritionRecipeRequestId('soup_apply'));
  // Kept whole outside the store, because the apply request derives goal, experience and training
  // days from it.
  let profile: unknown = null;

  async function loadProfile() {
    // A failed read counts as no profile, so what the address gives is still used. Its user and
    // weight win over the profile's; a weight of 0 counts as missing.
    profile = await getFullProfile().catch(() => null);
    state.patch({
      userId: address.userId || getProfileUserId(profile),
      weightKg: address.weightKg || getProfileWeightKg(profile),
    });
  }

  // Read afresh at each call, since the application can change during any await.
  const isLocked = () => locksWeek(state.get().soupApplication);

  function showWeek({ setting, application }: StoredWeek, firstSoupId = '') {
    // Goes in first, because the lock check below has to see the new application. A week that
    // turns out to be locked replaces even a soup under question.
    state.patch({ soupSetting: setting, soupApplication: application });
    // What the member is being asked to confirm must not change under the question.
    if (state.get().pendingSoupId && !isLocked()) return;
    // The saved soup wins over the first in the list; with no setting the member sees that first
    // soup and 2 portions.
    state.patch({
      selectedSoupId: setting?.selected_recipe_ids[0] ?? firstSoupId,
      mealsPerWeek: setting?.meals_per_week ?? USUAL_PORTIONS,
    });
  }

  async function loadSoupWeek(soups: SoupModeRecipe[]) {
    if (!week || state.get().soupBusy) return;
    const run = loads.begin();
    state.patch({ soupWeekLoading: true, soupMessage: null });
    try {
      const stored = await getSoupModeWeek(week, { signal: run.signal });
      // An outdated load leaves the store alone, loading flag included, because that flag may now
      // belong to a newer load.
      if (!run.isCurrent()) return;
      showWeek(stored, soups[0]?.id);
    } catch (error) {
      if (!run.isCurrent()) return;
      const text = refusalText(error, 'Не удалось загрузить настройку супов на неделю.');
      state.patch({ soupMessage: { kind: 'error', text } });
    }
    state.patch({ soupWeekLoading: false });
  }

  /** Tells the member when the soup can't be put into the week. */
  function mayChoose(soupId: string): boolean {
    const { userId, weightKg } = state.get();
    // The first lack found is the one shown, so a missing week is reported before a missing
    // weight. A weight of 0 counts as missing.
    const lack =
      (!soupId && 'Выбери суп.') ||
      (!week && 'Открой «Моя кухня» из плана недели, чтобы выбрать активную неделю.') ||
      (!(userId && weightKg > 0) && 'Не хватает профиля пользователя или веса.');
    // A lack raises an alert, while a locked week only changes the message in the store.
    if (lack) alerts.show(TITLE, lack);
    else if (isLocked()) state.patch({ soupMessage: TOO_LATE });
    return !lack && !isLocked();
  }

  function requestSoupForWeek(soupId: string) {
    if (mayChoose(soupId)) state.patch({ selectedSoupId: soupId, pendingSoupId: soupId });
  }

  async function saveAndApply(named: NamedWeek, soupId: string) {
    const { mealsPerWeek, userId, weightKg } = state.get();
    // The batch is at most 2 days and never exceeds the portions: 1 portion gives 1, 3 portions
    // give 2.
    const setting = {
      ...named,
      enabled: true,
      meals_per_week: mealsPerWeek,
      batch_days: Math.min(2, mealsPerWeek),
      selected_recipe_ids: [soupId],
    };
    // Saving has to come first, because the apply request names neither soup nor portions.
    const soupSetting = await withSaveId(setting, (request_id) =>
      saveSoupModeWeek({ ...setting, request_id }, { userId }),
    );
    // Stored before applying, so the saved setting stays visible if the next step fails.
    state.patch({ soupSetting });
    const request = { user_id: userId, week_index: weekIndex, weight_kg: weightKg, planner };
    // The setting also goes to the keeper of apply ids, which is how a changed soup or portion
    // count reaches it.
    const soupApplication = await withApplyId(setting, (request_id) =>
      applySoupModeWeek({ ...request, ...trainingFields(profile, address.goal), request_id }, { userId }),
    );
    state.patch({ soupApplication });
    // An answer that doesn't lock the week is treated like a failed request, so the caller reads
    // the stored week before deciding.
    if (!isLocked()) throw new Error('soup_not_applied');
  }

  async function confirmSoupForWeek() {
    const { selectedSoupId: soupId, userId, soupBusy } = state.get();
    state.patch({ pendingSoupId: '' });
    // Checked again because the week may have become locked while the question was open. The test
    // of `week` only narrows its type: a null week was already refused.
    if (soupBusy || !mayChoose(soupId) || !week) return;
    const isSameMember = watchMember();
    // The cancelled load returns without clearing its loading flag, so the next patch clears it.
    loads.cancel();
    state.patch({ soupBusy: true, soupWeekLoading: false, soupMessage: null });
    try {
      await saveAndApply(week, soupId);
      state.patch({ soupMessage: APPLIED });
    } catch (error) {
      // The week may be rebuilt all the same: the answer was lost, or another phone came first.
      const actual = await getSoupModeWeek(week, { userId }).catch(() => null);
      if (actual && locksWeek(actual.application)) {
        showWeek(actual);
        // The selection now holds the stored soup. If chicken was asked for and borscht is stored,
        // another choice won and the member is told that it is too late.
        state.patch({ soupMessage: state.get().selectedSoupId === soupId ? APPLIED : TOO_LATE });
      } else if (isSameMember()) {
        const text = refusalText(error, 'Не удалось включить суп в неделю.');
        state.patch({ soupMessage: { kind: 'error', text } });
        alerts.show(TITLE, text);
      }
    }
    state.patch({ soupBusy: false });
    // Also reached after a lost answer, since the lock decides and not the path taken. The busy
    // flag is already down by then, so it doesn't wait for this notice.
    if (isLocked() && isSameMember()) await notePlanChanged({ userId });
  }

  return {
    get: state.get,
    subscribe: state.subscribe,
    weekKey,
    loadProfile,
    loadSoupWeek,
    // Stays within 1 to 7: a step up from 7 or down from 1 changes nothing.
    stepPortions: (step: number) =>
      state.patch({ mealsPerWeek: clamp(state.get().mealsPerWeek + step, 1, MOST_PORTIONS) }),
    requestSoupForWeek,
    cancel: () => state.patch({ pendingSoupId: '' }),
    confirmSoupForWeek,
  };
}
