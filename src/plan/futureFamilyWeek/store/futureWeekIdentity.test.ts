/*
 * Checks how identities are normalised, refused and compared. Each case starts from the valid
 * fixture identity and changes a few fields, so a difference in the result comes from those fields
 * alone.
 */
import { identityOf } from './futureWeek.fixture';
import {
  pinFutureFamilyViewerStrategyRevision,
  sameFutureFamilyWeekIdentity,
  sameFutureFamilyWeekTarget,
  targetScopeKey,
} from './futureWeekIdentity';

test('the order, repeats and blanks of the fields do not change which week is meant', () => {
  const identity = identityOf({ activeMemberUserIds: [' boris', 'anna', 'boris', ''], sourceWeekIndex: '4' });

  expect(identity).toEqual(identityOf());
  expect(identity.targetKey).toBe(
    '["family_future","anna","fam","[\\"anna\\",\\"boris\\"]",4,5,"2025-03-10",null]',
  );
});

// The first row breaks two fields and expects the code for the user id, which fixes the order of
// the checks. With source week 3 the target would have to be 4, but the fixture's is 5.
test.each([
  [{ userId: ' ', familyId: '' }, 'future_family_user_id_required'],
  [{ familyId: null }, 'future_family_id_required'],
  [{ activeMemberUserIds: ['boris'] }, 'future_family_active_member_set_invalid'],
  [{ sourceWeekIndex: undefined }, 'future_family_source_week_index_invalid'],
  [{ sourceWeekIndex: 3 }, 'future_family_target_week_index_invalid'],
  [{ targetWeekStartYmd: '2025-02-30' }, 'future_family_target_week_start_invalid'],
  [{ requestToken: '' }, 'future_family_request_token_required'],
])('%j makes no identity: %s', (fields, code) => {
  expect(() => identityOf(fields)).toThrow(code);
});

test('another token is another request, another revision another target, and all share one scope', () => {
  const identity = identityOf();
  const again = identityOf({ requestToken: 'second' });
  const pinned = pinFutureFamilyViewerStrategyRevision({ identity, viewerStrategyRevision: 'strategy_1' });

  expect(sameFutureFamilyWeekIdentity(identity, again)).toBe(false);
  expect(sameFutureFamilyWeekTarget(identity, again)).toBe(true);
  expect(sameFutureFamilyWeekTarget(identity, pinned)).toBe(false);
  // Three identities give a set of size 1: neither the token nor the pinned revision enters the
  // scope key.
  expect(new Set([identity, again, pinned].map(targetScopeKey)).size).toBe(1);
});
