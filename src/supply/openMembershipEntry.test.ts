import { refreshMembershipStatus } from '@/lib/membership/heldMembership';
import { network } from '@/platform/http.memory';
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { openMembershipEntry } from './openMembershipEntry';

const profile = (reason: string) => ({
  pathname: '/(tabs)/profile',
  params: { focus: 'registration', reason },
});

test.each([
  ['an active member', 'solo', '/membership'],
  ['somebody who has not joined', 'guest', profile('membership')],
  ['somebody signed out', null, profile('supply')],
])('where the entry into membership leads %s, also without a connection', async (_, who, destination) => {
  const service = startService();
  if (who) await signIn(service, who);
  if (who) await refreshMembershipStatus(`usr_${who}`);
  network.online = false;
  const push = jest.fn();
  await openMembershipEntry({ push }, { isFocused: () => true });
  await openMembershipEntry({ push }, { isFocused: () => false });
  expect(push.mock.calls).toEqual([[destination]]);
});
