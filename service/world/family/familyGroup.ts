import { refusal } from '../../frame/answer';
import type { Member } from '../member';
import { withSameStock } from '../shopping/stock';
import type { World } from '../world';
import { addMembership, displayNameOf, familiesOf, groupOf, newFamily, type Family } from './family';

// These calls carry no request id, so each of them must bear being repeated.

export const newInviteCode = (world: World) => world.newId('FAM-', 6).toUpperCase();

const inAnotherFamily = () => refusal(409, 'already_in_family', 'Сначала выйди из своей нынешней группы.');

export function foundFamily(owner: Member, title: string): Family {
  const present = groupOf(owner);
  if (present?.owner === owner) return present;
  if (present) throw inAnotherFamily();
  const { world } = owner;
  const family = newFamily(owner, { id: world.newId('fam_'), title, inviteCode: newInviteCode(world) });
  addMembership(family, owner);
  familiesOf(world).add(family);
  return family;
}

export function familyByCode(world: World, code: string): Family {
  const family = [...familiesOf(world)].find(({ inviteCode }) => inviteCode === code.trim().toUpperCase());
  if (!family) throw refusal(404, 'family_invite_not_found', 'Такого кода нет. Уточни его у главы семьи.');
  return family;
}

export function joinFamily(family: Family, member: Member) {
  const present = groupOf(member);
  if (present === family) return;
  if (present) throw inAnotherFamily();
  withSameStock(family, () => addMembership(family, member));
}

export function leaveFamily(member: Member) {
  const family = groupOf(member);
  if (!family) return;
  withSameStock(family, () => {
    family.memberships = family.memberships.filter((membership) => membership.member !== member);
  });
}

export function groupPayload(family: Family, viewer: Member) {
  const isOwner = viewer === family.owner;
  return {
    family_id: family.id,
    id: family.id,
    group: {
      id: family.id,
      owner_user_id: family.owner.userId,
      title: family.title,
      invite_code: isOwner ? family.inviteCode : undefined,
      active_members_count: family.memberships.length,
      members_count: family.memberships.length,
    },
    members: family.memberships.map(({ id, member }) => ({
      id,
      user_id: member.userId,
      status: 'active',
      display_name: displayNameOf(member),
    })),
    viewer: { user_id: viewer.userId, is_owner: isOwner },
  };
}
