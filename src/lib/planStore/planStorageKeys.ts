/*
 * Builds the disk keys of plan copies, and the prefixes that pick out one member's copies among
 * them.
 */
import { storageKey as keyEndingIn } from '../storageKey';
import { scopeKey, type PlanScope } from './planStoreQuery';

export const SNAPSHOT_KEY_PREFIX = 'dorvak:plan-store:snapshot:v1:';
export const INDEX_KEY = 'dorvak:plan-store:index:v1';

// Written only by earlier versions of the app.
export const LEGACY_URL_COPY_PREFIX = 'dorvak:plan-cache:v1:';
export const LEGACY_LATEST_COPY_PREFIX = 'dorvak:plan-cache-latest:v1:';
export const LEGACY_FAMILY_DISPLAY_PREFIX = 'dorvak.familyWeekPlan.display.v3:';

export function storageKey(scope: PlanScope): string {
  return keyEndingIn(SNAPSHOT_KEY_PREFIX, scopeKey(scope));
}

/**
 * The closing `|` ends the id, so `usr_solo` does not also match the keys of `usr_solo2`.
 */
export function snapshotKeyPrefixOf(userId: string): string {
  return keyEndingIn(SNAPSHOT_KEY_PREFIX, `${userId}|`);
}

export function legacyLatestCopyPrefixOf(userId: string): string {
  return `${keyEndingIn(LEGACY_LATEST_COPY_PREFIX, userId)}:`;
}

/**
 * Week and family play no part, so a member has one such copy per view.
 */
export function legacyLatestCopyKey({ userId, view }: PlanScope): string {
  return keyEndingIn(legacyLatestCopyPrefixOf(userId), view);
}

export function keysWithPrefix(keys: string[], prefixes: string[]): string[] {
  return keys.filter((key) => prefixes.some((prefix) => key.startsWith(prefix)));
}
