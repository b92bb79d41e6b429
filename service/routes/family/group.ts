/*
 * Lets a member found, join, leave and run a family group. A family is reached either through the
 * member's own membership or through an invite code, and the calls that lead a group pass
 * `groupLedBy` before they change anything. Answers that carry a family are built for the member
 * who asks, as the payload depends on the viewer.
 */
import { z } from 'zod';
import { refusal } from '../../frame/answer';
import { DONE } from '../../frame/controls';
import { text } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { groupOf, refuseAllButOwner, type Family } from '../../world/family/family';
import {
  familyByCode,
  foundFamily,
  groupPayload,
  joinFamily,
  leaveFamily,
  newInviteCode,
} from '../../world/family/familyGroup';
import type { Member } from '../../world/member';

const invitation = z.object({ invite_code: z.string() });

const withFamily = (family: Family, viewer: Member) => ({ ok: true, family: groupPayload(family, viewer) });

/**
 * Tells the two refusals apart: a member without a group gets 404, one who is in a group but does
 * not own it is turned away by `refuseAllButOwner`.
 */
function groupLedBy(member: Member): Family {
  const family = groupOf(member);
  if (!family) throw refusal(404, 'family_not_found', 'Группа не найдена.');
  refuseAllButOwner(family, member);
  return family;
}

/**
 * Having no family is a normal answer here, not a refusal. `is_owner` is then false, since
 * undefined never equals the member.
 */
const readMine = route('GET /family/me', {}, ({ member }) => {
  const family = groupOf(member);
  return {
    ok: true,
    has_family: family !== undefined,
    family: family ? groupPayload(family, member) : null,
    viewer: { user_id: member.userId, is_owner: family?.owner === member },
  };
});

const create = route('POST /family/groups', { body: z.object({ title: text }) }, ({ member, body }) =>
  withFamily(foundFamily(member, body.title), member),
);

/**
 * Takes no member and changes nothing. The count appears both at the top and inside
 * `family_preview`.
 */
const previewInvite = route('POST /family/invite/preview', { body: invitation }, ({ world, body }) => {
  const { title, memberships } = familyByCode(world, body.invite_code);
  const count = { active_members_count: memberships.length };
  return { ok: true, ...count, family_preview: { title, ...count } };
});

const join = route('POST /family/join', { body: invitation }, ({ world, member, body }) => {
  const family = familyByCode(world, body.invite_code);
  joinFamily(family, member);
  return withFamily(family, member);
});

const leave = route('POST /family/leave', {}, ({ member }) => {
  leaveFamily(member);
  return DONE;
});

const renewInvite = route('POST /family/invite/regenerate', {}, ({ world, member }) => {
  const family = groupLedBy(member);
  // Overwrites the code in place, so lookups by the former code no longer find this family.
  family.inviteCode = newInviteCode(world);
  return withFamily(family, member);
});

const removeMember = route(
  'POST /family/members/:membership_id/remove',
  { params: { membership_id: text } },
  ({ member, params }) => {
    const family = groupLedBy(member);
    // An unknown id, such as that of a member already removed, gives undefined. Both checks below
    // then pass it by and the family is returned as it is, which lets the call be repeated.
    const removed = family.memberships.find(({ id }) => id === params.membership_id)?.member;
    // Must come before `leaveFamily`, because a family ends when its head leaves.
    if (removed === member) throw refusal(409, 'family_owner_not_removable', 'Главу семьи удалить нельзя.');
    if (removed) leaveFamily(removed);
    return withFamily(family, member);
  },
);

export const familyGroupArea: Area = {
  routes: [readMine, create, previewInvite, join, leave, renewInvite, removeMember],
};
