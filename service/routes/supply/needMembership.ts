import { textRefusal } from '../../frame/answer';
import type { Member } from '../../world/member';
import { membershipOf } from '../../world/membership/membership';

export function needMembership(member: Member) {
  if (membershipOf(member).state !== 'member_active') {
    throw textRefusal(403, 'membership_required_for_supply');
  }
}
