import { heldStatus } from '@/lib/membership/heldMembership';
import { ownIdentity } from '@/lib/session/authSession';

const registration = (reason: 'supply' | 'membership') =>
  ({ pathname: '/(tabs)/profile', params: { focus: 'registration', reason } }) as const;

type Destination = '/membership' | ReturnType<typeof registration>;

/** By what the screen with the button has just found out: a tap must not wait for the service. */
async function destination(): Promise<Destination> {
  const userId = await ownIdentity();
  if (!userId) return registration('supply');
  const status = await heldStatus.recall(userId);
  return status?.state === 'member_active' ? '/membership' : registration('membership');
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
