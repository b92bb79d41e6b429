/*
 * Takes visitors of different standing through the entry into membership against a test service
 * and compares the routes pushed.
 */
import { signIn } from '@testing/signIn';
import { startService } from '@testing/startService';
import { openMembershipEntry } from './openMembershipEntry';

/**
 * The reason is 'supply' only without a session; whoever is signed in but not confirmed as active
 * gets 'membership'.
 */
const profile = (reason: string) => ({
  pathname: '/(tabs)/profile',
  params: { focus: 'registration', reason },
});

test.each([
  ['an active member', 'solo', null, '/membership'],
  [
    'one whose state comes in capitals',
    'solo',
    { status: 200, body: { state: ' MEMBER_ACTIVE ' } },
    '/membership',
  ],
  ['somebody who has not joined', 'guest', null, profile('membership')],
  ['a member whose read fails', 'solo', { status: 500 }, profile('membership')],
  ['somebody signed out', null, null, profile('supply')],
])('where the entry into membership leads %s', async (_, who, fault, destination) => {
  const service = startService();
  if (who) await signIn(service, who);
  if (fault) service.fault('GET /membership/readiness/me', fault);
  const push = jest.fn();
  await openMembershipEntry({ push }, { isFocused: () => true });
  // The same entry from a screen out of view must add no push, so exactly one recorded call covers
  // both cases.
  await openMembershipEntry({ push }, { isFocused: () => false });
  expect(push.mock.calls).toEqual([[destination]]);
});
