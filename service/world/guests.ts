import { findMemberById } from './accounts';
import type { Profile } from './profile';
import { worldPart, type World } from './world';

/** What devices have saved before any sign-in, by their guest id. */
export const guestProfilesOf = worldPart('guestProfiles', () => new Map<string, Profile>());

export function isFreeGuestId(world: World, userId: string): boolean {
  return /^u_[0-9a-z]+_[0-9a-z]{6}$/.test(userId) && !findMemberById(world, userId);
}
