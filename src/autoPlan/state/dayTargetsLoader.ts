import { getStoredBodyFatPercent } from '@/lib/nutrition/bodyFat';
import { resolveNutritionTargets } from '@/lib/nutrition/targets';
import { getProfileUserId } from '@/lib/plan/planQuery';
import { requestPersonalPlan } from '@/lib/plan/requestPersonalPlan';
import { hydratePlanStore } from '@/lib/planStore/planStore';
import { getCachedProfile, getFullProfile } from '@/lib/profile/profileStore';
import { whileCurrent } from '@/lib/watchedStore';
import { readMacros } from '../draft/draftMacros';
import { type EditorStore, unlessSame } from './editorStore';
import { validDayTargets } from './handedInputs';

/** Finds the day's targets for a hand-off that has none, and for each return to the editor. Never fails. */
export function createDayTargetsLoader(editor: EditorStore) {
  let visits = 0;

  async function loadDayTargets(isCurrent = () => true) {
    const { routeDayTargets, ymd } = editor.get();
    // Those handed over are outdated once the profile was changed while the editor waited in its tab.
    if (routeDayTargets && visits < 2) return editor.set({ loadedTargets: null });

    const [profile, bodyFat] = await Promise.all([
      getCachedProfile(),
      getStoredBodyFatPercent().catch(() => null),
    ]);
    const userId = getProfileUserId(profile);
    function show(plan: unknown) {
      const targets = validDayTargets(readMacros(resolveNutritionTargets(profile, plan, bodyFat, ymd)));
      if (isCurrent()) editor.set({ loadedTargets: unlessSame(editor.get().loadedTargets, targets) });
    }

    // Today shows the targets of this plan; those worked out from the profile alone would differ.
    const { plan: storedPlan } = await hydratePlanStore({ userId });
    if (storedPlan) show(storedPlan);
    show((await requestPersonalPlan(userId, await getFullProfile()).catch(() => null)) ?? storedPlan);
  }

  editor.watch(
    (state) => [state.routeDayTargets, state.ymd],
    () => whileCurrent(loadDayTargets),
  );
  editor.watch(
    ({ isFocused }) => [isFocused],
    ({ isFocused }) => (isFocused && ++visits > 1 ? whileCurrent(loadDayTargets) : undefined),
  );

  return loadDayTargets;
}
