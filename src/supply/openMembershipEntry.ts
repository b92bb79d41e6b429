import { getAuthSession } from '@/lib/session/authSessionService';
import { fetchMembershipReadiness, isActiveMember } from '@/lib/membership/membershipClient';

const registration = (reason: 'supply' | 'membership') =>
  ({ pathname: '/(tabs)/profile', params: { focus: 'registration', reason } }) as const;

type Destination = '/membership' | ReturnType<typeof registration>;

async function destination(): Promise<Destination> {
  const session = await getAuthSession();
  if (!session?.logged_in) return registration('supply');
  return isActiveMember(await fetchMembershipReadiness()) ? '/membership' : registration('membership');
}

/**
 * Leads an active member to the cabinet, and anybody else, or anybody in doubt, to their personal data. Whoever has left
 * the screen before the answer came stays where they went.
 */
export async function openMembershipEntry(
  router: { push(to: Destination): void },
  screen: { isFocused(): boolean },
): Promise<void> {
  const found = await destination().catch(() => registration('membership'));
  if (screen.isFocused()) router.push(found);
}
