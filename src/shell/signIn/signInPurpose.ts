/*
 * Turns route parameters into what should follow a successful sign-in. An unknown or incomplete
 * return address falls back to the profile tab.
 */
import type { Href } from 'expo-router';
import { type Address, addressId, addressText } from '@/lib/addressValues';
import { SUPPLY_SELECTION } from '@/lib/supply/supplySelection';

/** To go on somewhere, or to prove that the account whose deletion is pending is still the member's. */
export type SignInPurpose = { kind: 'continue'; to: Href } | { kind: 'recovery' };

export function readSignInPurpose(params: Address): SignInPurpose {
  const returnTo = addressText(params.returnTo);
  if (returnTo === 'account_deletion') return { kind: 'recovery' };

  const id = addressId(params.returnProgramId);
  const itemId = addressId(params.returnItemId);
  if (returnTo !== 'supply_item' || !id || !itemId) return { kind: 'continue', to: '/(tabs)/profile' };

  const selection = Object.fromEntries(SUPPLY_SELECTION.map((name) => [name, addressText(params[name])]));
  // `id` and `itemId` come after the spread, so a selection parameter of the same name cannot
  // replace them.
  return {
    kind: 'continue',
    to: { pathname: '/(tabs)/supply/[id]/item/[itemId]', params: { ...selection, id, itemId } },
  };
}
