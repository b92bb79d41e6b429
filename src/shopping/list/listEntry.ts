import type { FamilyState } from '@/lib/family/familyGroupClient';
import { askMyFamily, getKnownFamily } from '@/lib/family/knownFamily';
import { hasActiveNutritionFamilyFromState } from '@/lib/family/nutritionFamily';
import { getCachedProfile, getFullProfile } from '@/lib/profile/profileStore';
import { readRecord } from '@/lib/read';
import { getAuthSession, signedInUserId } from '@/lib/session/authSession';
import { goalToBackend } from './goalToBackend';
import {
  contextOf,
  preferredShoppingModeForFamily,
  shoppingListStoreQuery,
  type Viewer,
} from './listContext';
import { type ListCore, NO_LIST } from './listCore';
import type { ListLoader } from './listLoader';
import type { ListMode } from './listState';

const orNull = <Value>(answer: Promise<Value>) => answer.catch(() => null);

/** Finds out whose list is to be shown, from the phone first, and loads anew whenever that changes. */
export function createListEntry(core: ListCore, loader: ListLoader) {
  const { address } = core;
  let visits = 0;
  let isReady = false;
  let isModeChosen = false;
  let isFamilyMissing = false;

  function inputsOf(viewer: Viewer) {
    const context = contextOf(address, viewer, null);
    return {
      list: JSON.stringify(shoppingListStoreQuery(context)),
      request: context.hasActiveFamily ? '' : `${goalToBackend(context.goal)} ${context.weightKg}`,
    };
  }

  function learn(news: Partial<Viewer>) {
    const [before, after] = [inputsOf(core.facts()), inputsOf({ ...core.facts(), ...news })];
    const isOtherList = before.list !== after.list;
    core.set({ ...news, ...(isOtherList && NO_LIST) });
    if (isReady && (isOtherList || before.request !== after.request)) loader.start();
  }

  function modeFor(family: FamilyState): ListMode {
    const keepsMode = isModeChosen && hasActiveNutritionFamilyFromState(family);
    return keepsMode ? core.facts().mode : preferredShoppingModeForFamily(family);
  }

  function learnFamily(family: FamilyState) {
    isFamilyMissing = false;
    learn({ family, mode: modeFor(family) });
  }

  async function askFamily() {
    const visit = visits;
    isFamilyMissing = false;
    const family = await orNull(askMyFamily(core.get().context.userId));
    if (visit !== visits) return;
    if (family) learnFamily(family);
    else isFamilyMissing = true;
  }

  async function askProfile() {
    const visit = visits;
    const profile = await orNull(getFullProfile());
    if (visit === visits && profile) learn({ profile: readRecord(profile) });
  }

  async function enter() {
    const visit = ++visits;
    const session = await getAuthSession();
    const user_id = signedInUserId(session);
    const needsProfile = !(address.weightKg && address.goal && (user_id || address.userId));
    const [knownFamily, profile] = await Promise.all([
      // However old: kept lists don't expire, and without it the member would find none of theirs offline.
      getKnownFamily(user_id, Infinity),
      needsProfile ? orNull(getCachedProfile()) : null,
    ]);
    if (visit !== visits) return;
    learn({
      member: user_id ? { user_id, account_id: session?.account_id } : null,
      ...(profile && { profile: readRecord(profile) }),
      ...(knownFamily && { knownFamily, mode: modeFor(knownFamily) }),
    });

    const answers = Promise.all([askProfile(), askFamily()]);
    if (!knownFamily && !address.family) await answers;
    if (visit !== visits) return;
    isReady = true;
    loader.start();
  }

  return {
    enter,
    leave() {
      visits += 1;
      isReady = false;
    },

    /** Others join, leave and dissolve the group on their own phones. */
    askFamily,

    /** For an entry that had no connection, and for a list that failed: its group may be no more. */
    askWhatIsMissing: () => void ((isFamilyMissing || core.facts().loadError) && askFamily()),

    switchMode(mode: ListMode) {
      if (!core.get().context.hasActiveFamily) return;
      isModeChosen = true;
      learn({ mode });
    },

    /** After a change of the group. Fails when the family can't be read. */
    async reloadFamily(): Promise<FamilyState> {
      const family = await askMyFamily(core.get().context.userId);
      isModeChosen = false;
      learnFamily(family);
      return family;
    },
  };
}
