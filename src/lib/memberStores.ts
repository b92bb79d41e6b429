import type { MemberStore } from './session/memberData';

// Stores are loaded on first use: they read the session themselves, and the first screen needs few of them.
const progressSnapshotStore = () => import('./progressSnapshotStore');
const planRequestCache = () => import('./planRequestCache');
const outbox = () => import('./mutationOutbox/runtime');
const planStore = () => import('./planStore/planStore');
const knownFamily = () => import('./family/knownFamily');
const handOffs = () => import('./autoPlan/snapshotCache');
const shoppingLists = () => import('./shoppingListStore/shoppingListStore');

/** Cleared first, so that no answer still on its way can refill a store that has just been emptied. */
const requestCaches: MemberStore[] = [
  {
    failure: 'clearPlanCaches error',
    clearAll: async () => (await planRequestCache()).clearPlanRequestCache(),
    clearOwner: async () => (await planRequestCache()).clearPlanRequestCache(),
  },
];

const stores: MemberStore[] = [
  {
    failure: 'clearPlanCaches error',
    clearAll: async () => (await progressSnapshotStore()).clearAllProgressSnapshots(),
    clearOwner: async ({ userId }) => (await progressSnapshotStore()).clearProgressSnapshot(userId),
  },
  {
    failure: 'clearPlanCaches error',
    clearAll: async () => (await planStore()).clearAllPlanStoreSnapshots(),
    clearOwner: async ({ userId }) => (await planStore()).clearPlanStoreForUser(userId),
  },
  {
    failure: 'clearPlanCaches error',
    clearAll: async () => (await knownFamily()).forgetKnownFamily(),
    clearOwner: async () => (await knownFamily()).forgetKnownFamily(),
  },
  {
    failure: 'clearPlanCaches error',
    clearAll: async () => (await handOffs()).clearAutoPlanSnapshots(),
    clearOwner: async () => (await handOffs()).clearAutoPlanSnapshots(),
  },
  {
    failure: 'clearShoppingListCaches error',
    clearAll: async () => (await shoppingLists()).clearAllShoppingListSnapshots(),
    clearOwner: async ({ accountKey, userId }) =>
      (await shoppingLists()).clearShoppingListSnapshotsForAccountUser({ accountId: accountKey, userId }),
  },
  {
    failure: 'clearMutationOutboxes error',
    // What a member entered outlives an expired session, and is sent when they sign in again.
    clearAll: async (reason) => reason === 'session_ended' || (await outbox()).clearAllMutationOutboxes(),
    clearOwner: async ({ userId }) => (await outbox()).clearMutationOutboxForUser(userId),
    keepOnly: async (user_id, account_id) =>
      (await outbox()).clearMutationOutboxesExcept({ user_id, account_id }),
    activate: async () => (await outbox()).activateMutationOutboxAccount('account_login'),
  },
];

/** Every store that holds a member's data. One list is cleared after the other, the stores of a list at once. */
export const memberStores = [requestCaches, stores];
