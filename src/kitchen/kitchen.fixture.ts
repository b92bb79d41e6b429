/*
 * Sets the stage for kitchen tests: a service with a fixed clock and a signed-in member, then a
 * kitchen that has been focused once, so its lists have been asked for.
 */
import { alerts } from '@/platform/alerts';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { createKitchen } from './library/createKitchen';
import { readLibraryAddress } from './library/libraryAddress';
import type { ResourceState } from '@/lib/resource';

/**
 * A Monday; the service's clock below stands on the Wednesday of that week.
 */
export const WEEK = { week_key: '2025-03-17', week_index: '2' };

export async function signedIn(who = 'solo') {
  alerts.clear();
  const service = startService({ now: '2025-03-19T09:00:00+01:00' });
  await signIn(service, who);
  return service;
}

export async function openKitchen(route: Record<string, string> = {}) {
  const kitchen = createKitchen(readLibraryAddress(route));
  await kitchen.focus();
  return kitchen;
}

/**
 * Throws unless the list is ready, so a failed load can't pass for an empty list.
 */
export function shown<Entry>(list: { get: () => ResourceState<Entry[]> }): Entry[] {
  const state = list.get();
  if (state.kind !== 'ready') throw new Error(`The list is ${state.kind}`);
  return state.value;
}
