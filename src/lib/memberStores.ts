import type { MemberStore } from './session/memberData';

// Stores are loaded on first use: they read the session themselves, and the first screen needs few of them.

/** Cleared first, so that no answer still on its way can refill a store that has just been emptied. */
const requestCaches: MemberStore[] = [];

const stores: MemberStore[] = [];

/** Every store that holds a member's data. One list is cleared after the other, the stores of a list at once. */
export const memberStores = [requestCaches, stores];
