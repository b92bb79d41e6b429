import { hasDecided } from '@/lib/api/hasDecided';
import { failureText } from '@/lib/failureText';
import { askMyFamily, getKnownFamily, onFamilyChanged } from '@/lib/family/knownFamily';
import { createNewestRun } from '@/lib/newestRun';
import { ownIdentity } from '@/lib/session/authSession';
import type { PlanTabStore } from './planTabStore';

export type FamilyStateLoader = ReturnType<typeof createFamilyStateLoader>;

/** Finds out whether the member is in a family. Neither function fails. */
export function createFamilyStateLoader(tab: PlanTabStore) {
  const checks = createNewestRun();

  function dropFamilyState() {
    checks.cancel();
    tab.set({
      familyState: null,
      familyStateLoading: false,
      familyStateResolved: false,
      familyStateError: '',
    });
  }

  tab.watch(
    () => [],
    () =>
      onFamilyChanged(() => {
        dropFamilyState();
        // The member may have come here before the group's answer did, and no other look is due.
        if (tab.get().isFocused) void loadFamilyState();
      }),
  );

  /** The last answer of an earlier run stands in until the first of this one. */
  async function recallFamilyState(userId: string) {
    const isSameAccount = tab.holdAccount();
    const isUnasked = () => !tab.get().familyState && !tab.get().familyStateError;
    const familyState = isUnasked() ? await getKnownFamily(userId) : null;
    if (familyState && isSameAccount() && isUnasked()) tab.set({ familyState });
  }

  async function loadFamilyState() {
    const isSameAccount = tab.holdAccount();
    const userId = await ownIdentity();
    if (!userId || !isSameAccount() || tab.get().activePlanUserId !== userId) return;

    const check = checks.begin();
    tab.set({ familyStateLoading: true, familyStateResolved: false, familyStateError: '' });
    const outcome = await askMyFamily(userId).then(
      (familyState) => ({ familyState, familyStateResolved: true }),
      afterFailure,
    );
    if (isSameAccount() && check.isCurrent()) tab.set({ familyStateLoading: false, ...outcome });
  }

  function afterFailure(error: unknown) {
    // Until the service says otherwise the last answer holds, or nobody would see their meals offline.
    if (!hasDecided(error) && tab.get().familyState) return { familyStateResolved: true };
    // Left unresolved: "no answer" must not read as "no family", or a family's member would get a personal menu.
    return {
      familyState: null,
      familyStateError: failureText(error, 'Не удалось загрузить семейную группу.'),
    };
  }

  return { recallFamilyState, loadFamilyState };
}
