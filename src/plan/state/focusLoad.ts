/**
 * What the tab does each time it comes into view. It paints from the cheapest source on: the stored plan, the
 * service's snapshot, and only without either the full request. And it makes sure that plan, profile and session
 * are those of one member.
 */
import { MINUTE_MS } from '@/lib/clock';
import { getStoredBodyFatPercent } from '@/lib/nutrition/bodyFat';
import { recallDayLogs } from '@/lib/nutrition/heldDayLogs';
import { refreshPlanSnapshot } from '@/lib/planStore/planRefresh';
import { getPlanStoreState, hydrateActiveAccountPlanStore } from '@/lib/planStore/planStore';
import { personalPlanMutationStoreQuery } from '@/lib/planStore/planStoreQuery';
import type { PlanRefreshResult } from '@/lib/planStore/planStoreState';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getCachedProfile } from '@/lib/profile/profileStore';
import { firstText, readRecord, readText } from '@/lib/read';
import { ownIdentity } from '@/lib/session/authSession';
import { SIGN_IN_TEXT } from '@/lib/session/signInText';
import type { StrengthGoal } from '@/lib/strength/strengthGoal';
import { getCachedStrengthGoal, getStrengthGoal } from '@/lib/strength/strengthGoalStore';
import type { FamilyStateLoader } from './familyStateLoader';
import type { RefreshPlan } from './planLoader';
import type { ApplyPlan } from './planPainter';
import type { PlanTabStore } from './planTabStore';
import { planStorePayloadForDisplay } from './storedPlan';

/**
 * Fragments looked for in error messages, with case mattering. The wrong-account message contains
 * "другому аккаунту", so rewording such a text can change which failures clear the account.
 */
const ASKS_TO_SIGN_IN = /другому аккаунту|войти|авторизовать/;
const NOT_REFRESHED = 'Не удалось обновить план. Показан сохранённый.';

interface FocusLoadParts extends FamilyStateLoader {
  tab: PlanTabStore;
  applyInstantPlanToScreen: ApplyPlan;
  refreshPlan: RefreshPlan;
}

/**
 * Read and set together, so that the percentage is not shown beside another member's profile.
 */
type Body = { profile: ProfileV2; bodyFatPercent: number | null };

/** Gives the function that calls the load off: requests go on, but it writes nothing more. */
export function startPlanFocusLoad(parts: FocusLoadParts): () => void {
  const { tab, applyInstantPlanToScreen, refreshPlan, recallFamilyState, loadFamilyState } = parts;
  // One flag for each focus. It is asked again after every await in load, since the tab may have
  // been left meanwhile.
  let isLive = true;

  const askToSignIn = () => tab.clearPlanAccountState({ planError: SIGN_IN_TEXT, isLoading: false });
  const startAfresh = (userId: string) => tab.clearPlanAccountState({ activePlanUserId: userId });
  const showGoal = (strengthGoal: StrengthGoal) =>
    isLive && tab.set({ strengthGoal, strengthGoalResolved: true });

  async function load() {
    // Started before the store is opened so that both run side by side. A failed read becomes null
    // and cannot reject here.
    const bodyRead = readBody();
    const cachedGoal = getCachedStrengthGoal();
    // If the store cannot be read, the session still tells who is signed in. An empty id from
    // either source means a guest.
    const userId = await hydrateActiveAccountPlanStore().then((account) => account.userId, ownIdentity);
    if (!isLive) return;
    if (!userId) return askToSignIn();

    // An empty id means that no member has been shown yet, so there is nothing to clear. Going
    // from 'usr_a' to 'usr_b' clears; going from '' to 'usr_b' just sets the id.
    if (![userId, ''].includes(tab.get().activePlanUserId)) startAfresh(userId);
    tab.set({ activePlanUserId: userId });
    // Begun early and used at the end of the load. If it fails, the cached goal stands in.
    const preparedStrengthGoal = getStrengthGoal().catch(() => cachedGoal);
    // The header needs these, and is drawn once if they come before the plan. Neither waits for the network.
    cachedGoal.then(showGoal, () => {});
    void bodyRead.then((body) => isLive && isOwnedBy(userId, body) && tab.set(body));
    // Finished before the snapshot is asked for, so that the older plan cannot be painted over the
    // newer one.
    await paintStoredPlan(userId);
    if (!isLive) return;

    const outcome = await paintSnapshot(userId);
    if (!isLive) return;
    if (outcome === 'unauthorized') return askToSignIn();
    if (!tab.get().apiPlan) tab.set({ isLoading: true });

    // The session is read anew, because the member may have changed during the awaits above. Plan,
    // profile and session must name the same id before the profile is used for a request.
    const [body, signedInId] = [await bodyRead, await ownIdentity()];
    if (!isLive) return;
    if (!isOwnedBy(userId, body) || signedInId !== userId) return askToSignIn();
    tab.set(body);

    // After a painted snapshot the goal is all that is left to show. Otherwise the loader gets the
    // promise and sets the goal itself.
    if (outcome === 'painted') preparedStrengthGoal.then(showGoal, () => {});
    else await requestPlan(userId, body.profile, preparedStrengthGoal);
  }

  async function paintStoredPlan(userId: string) {
    const query = personalPlanMutationStoreQuery(userId);
    if (getPlanStoreState(query).status === 'incompatible') startAfresh(userId);
    // Recalled before the paint, so that the stored plan is drawn with its family state and food
    // logs at hand. The family is then asked for without holding the paint up.
    await Promise.all([recallFamilyState(userId), recallDayLogs(userId)]);
    if (!isLive) return;
    void loadFamilyState();
    await applyInstantPlanToScreen(planStorePayloadForDisplay(getPlanStoreState(query)));
  }

  // 'missing' sends the caller on to the full request. It also covers a failed call, and a load
  // called off, which the caller notices right after.
  async function paintSnapshot(userId: string): Promise<'painted' | 'missing' | 'unauthorized'> {
    const result = await refreshPlanSnapshot(personalPlanMutationStoreQuery(userId)).catch(() => null);
    if (!isLive || !result || result.outcome === 'not_found') return 'missing';
    if (result.outcome === 'unauthorized') return 'unauthorized';
    if (result.outcome === 'incompatible') {
      startAfresh(userId);
      // The earlier call in paintStoredPlan belongs to the state just cleared, so the family is
      // asked for again.
      void loadFamilyState();
      return 'missing';
    }
    tab.set({ refreshError: hasFailed(result) ? NOT_REFRESHED : '' });
    await applyInstantPlanToScreen(planStorePayloadForDisplay(result.state));
    // Decided by the plan and not by the outcome: an 'error' that still has a stored plan counts
    // as painted, with the notice above it, and sends no full request.
    return result.state.plan ? 'painted' : 'missing';
  }

  async function requestPlan(
    userId: string,
    profile: ProfileV2,
    preparedStrengthGoal: Promise<StrengthGoal>,
  ) {
    const request = refreshPlan({
      profile,
      isAlive: () => isLive,
      cacheMaxAgeMs: MINUTE_MS,
      preparedStrengthGoal,
    });
    // Any other failure has been told by the loader.
    const asksToSignIn = await request.then(
      () => false,
      (error: unknown) => ASKS_TO_SIGN_IN.test(readText(readRecord(error).message)),
    );
    // Asked even after a success, since the member may have signed out or changed while the
    // request ran.
    const hasLeft = (await ownIdentity()) !== userId;
    if (isLive && (hasLeft || asksToSignIn)) askToSignIn();
  }

  // Set before the load begins. The higher count is how the food log loader tells a new focus from
  // a mere change of plan.
  tab.set({ isFocused: true, focusCount: tab.get().focusCount + 1, familyStateResolved: false });
  // A load that was called off must not end the loading line of the focus that followed it.
  void load().finally(() => isLive && tab.set({ isLoading: false }));

  return () => {
    isLive = false;
    tab.set({ isFocused: false });
  };
}

/** An answer that a newer change has overtaken is dropped too, but leaves nothing out of date. */
function hasFailed({ outcome, state }: PlanRefreshResult): boolean {
  // Without a plan in the state the notice would be untrue, because it says that a stored one is
  // shown.
  return outcome === 'error' && !!state.plan && state.error !== 'plan_snapshot_publish_failed';
}

/**
 * If either read fails, both are given up, and isOwnedBy then refuses the null.
 */
function readBody(): Promise<Body | null> {
  return Promise.all([getCachedProfile(), getStoredBodyFatPercent()]).then(
    ([profile, bodyFatPercent]) => ({ profile, bodyFatPercent }),
    () => null,
  );
}

function isOwnedBy(userId: string, body: Body | null): body is Body {
  return firstText(body?.profile.basic.user_id, body?.profile.user_id) === userId;
}
