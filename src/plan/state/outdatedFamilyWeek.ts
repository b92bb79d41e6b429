/*
 * Reloads the family's week when the stored marker is newer than the last one dealt with. A
 * compact week is fetched first, and the full one follows if the tab still shows the same family
 * week.
 */
import { getFamilyWeekPlanInvalidationMarker } from '@/lib/family/familyWeekInvalidation';
import type { FamilyWeekLoader } from './familyWeekLoader';
import type { PlanTabStore } from './planTabStore';

/** Other screens change the family's week while the tab is not looking, and leave a marker with the time. */
export function watchFamilyWeekInvalidation(tab: PlanTabStore, loader: FamilyWeekLoader) {
  // The first is the newest marker that the week already reflects, the second the one being
  // reloaded now, which keeps repeated triggers from starting the same reload twice.
  let applied = 0;
  let beingApplied = 0;
  tab.onClear(() => (applied = beingApplied = 0));

  async function reloadFamilyWeekOnInvalidation() {
    const isSameAccount = tab.holdAccount();
    const marker = await getFamilyWeekPlanInvalidationMarker();
    const key = tab.get().familyWeekKey;
    if (!isSameAccount() || !key || marker <= applied) return;
    // A complete week stored at 2000 already includes a change marked 1500, so nothing is
    // requested.
    if (loader.completeWeekStoredAt() >= marker) applied = marker;
    if (marker === applied || marker === beingApplied) return;

    beingApplied = marker;
    loader.markOutdated();
    const week = await loader.loadFamilyWeekPlan({ background: true, compact: true, force: true });
    if (!isSameAccount()) return;
    if (beingApplied === marker) beingApplied = 0;
    // Without a week the marker stays unapplied, and the next trigger tries again.
    if (!week) return;

    applied = Math.max(applied, marker);
    const { isFocused, familyWeekKey } = tab.get();
    if (isFocused && familyWeekKey === key) void loader.loadFamilyWeekPlan({ background: true, force: true });
  }

  tab.watch(
    (state) => [state.isFocused, state.apiPlan, state.familyState, state.familyStateResolved],
    ({ isFocused, familyWeekKey }) => {
      if (isFocused && familyWeekKey) void reloadFamilyWeekOnInvalidation();
    },
  );
}
