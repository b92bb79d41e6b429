import { hasDecided } from '@/lib/api/hasDecided';
import { clock, MINUTE_MS } from '@/lib/clock';
import { countStandingChanges } from '@/lib/membership/heldMembership';
import { fetchMembershipReadiness, isActiveMember } from '@/lib/membership/membershipClient';
import { type Asker, createResource, type ResourceState } from '@/lib/resource';

const TRUSTED_MS = 5 * MINUTE_MS;

/** What stands between the visitor and an order. */
type SupplyStanding = 'member' | 'complete_profile' | 'membership_status';

async function fetchStanding(asker: Asker): Promise<SupplyStanding> {
  if (!asker.userId) return 'complete_profile';
  try {
    const readiness = await fetchMembershipReadiness(asker);
    if (isActiveMember(readiness)) return 'member';
    return readiness.next_action === 'membership_status' ? 'membership_status' : 'complete_profile';
  } catch (error) {
    if (hasDecided(error)) return 'membership_status';
    // Without an answer nobody is told that they are no member.
    throw error;
  }
}

export const supplyStanding = createResource(async (asker) => {
  const changes = countStandingChanges();
  return { standing: await fetchStanding(asker), checkedAt: clock.now(), changes };
});

type State = ResourceState<{ standing: SupplyStanding }>;

/** Null while it isn't known. */
export const standingIn = (state: State) => (state.kind === 'ready' ? state.value.standing : null);

/**
 * Asks once in five minutes, and when another screen has found the standing changed. Whoever signs in or out meanwhile
 * is somebody new.
 */
export async function checkSupplyStanding() {
  const state = supplyStanding.get();
  const isKnown =
    state.kind === 'ready' && !state.refreshError && state.value.changes === countStandingChanges();
  const ageMs = isKnown ? clock.now() - state.value.checkedAt : -1;
  if (ageMs < 0 || ageMs >= TRUSTED_MS) await supplyStanding.load();
}
