import { refusal } from '../../frame/answer';
import { emailOf } from '../accounts';
import type { Member } from '../member';
import { planSettingsOf } from '../plan/planSettings';
import { worldPart, type World } from '../world';

interface Membership {
  readonly id: string;
  readonly member: Member;
  /** Of this member's own portions, so that nobody's waiting write goes stale through another's. */
  projectionRevision: number;
}

export interface Family {
  readonly world: World;
  readonly id: string;
  readonly title: string;
  /** The head. The family's weeks are those of the head's plan. */
  readonly owner: Member;
  inviteCode: string;
  /** The head first. Whoever leaves is gone from here. */
  memberships: Membership[];
  readonly revisions: Record<'plan' | 'inventory' | 'dayLog' | 'global', number>;
  /** What the meals were last known to be made for. */
  basis?: string;
  readonly parts: Map<string, unknown>;
}

export function addMembership(family: Family, member: Member, id = family.world.newId('fmb_')) {
  family.memberships.push({ id, member, projectionRevision: family.world.revisions.start() });
}

export function newFamily(owner: Member, facts: Pick<Family, 'id' | 'title' | 'inviteCode'>): Family {
  const { world } = owner;
  const start = world.revisions.start();
  const revisions = { plan: start, inventory: start, dayLog: start, global: start };
  return { ...facts, world, owner, memberships: [], revisions, parts: new Map() };
}

function seededFamilies(world: World): Family[] {
  const [head, partner] = ['family', 'family2'].map((who) => world.members.get(emailOf(who)));
  if (head?.role !== 'family') return [];
  const family = newFamily(head, { id: 'fam_1', title: 'Моя семья', inviteCode: 'FAM-7K2M9Q' });
  addMembership(family, head, 'fmb_family');
  if (partner?.role === 'family2') addMembership(family, partner, 'fmb_family2');
  return [family];
}

const heldFamilies = worldPart('families', (world) => new Set(seededFamilies(world)));

/** A deleted account leaves its family, and a family ends when its head leaves. */
export function familiesOf(world: World): Set<Family> {
  const families = heldFamilies(world);
  for (const family of families) {
    family.memberships = family.memberships.filter(
      ({ member }) => world.members.get(member.email) === member,
    );
    if (!membersOf(family).includes(family.owner)) families.delete(family);
  }
  return families;
}

export const membersOf = (family: Family) => family.memberships.map(({ member }) => member);

export const displayNameOf = (member: Member) => member.profile?.basic.name || 'Участник';

export function membershipOf(family: Family, member: Member): Membership {
  const membership = family.memberships.find((each) => each.member === member);
  if (!membership) throw new Error(`${member.userId} is not in ${family.id}`);
  return membership;
}

/** Also a group whose head is still alone in it. */
export function groupOf(member: Member): Family | undefined {
  return [...familiesOf(member.world)].find((family) => membersOf(family).includes(member));
}

/** Meals follow the members and their profiles, so a change of those is a change of the family's plan. */
function noticeNewBasis(family: Family) {
  const eaters = family.memberships.map(({ id, member }) => {
    const settings = planSettingsOf(member.profile);
    return [id, settings?.mealsPerDay, settings?.diet, settings?.targets];
  });
  const basis = JSON.stringify([family.owner.planStartDay, eaters]);
  if (family.basis && family.basis !== basis) raiseFamilyRevision(family, 'plan');
  family.basis = basis;
}

/** The family that the member shares meals with: it takes two. */
export function activeFamilyOf(member: Member): Family | undefined {
  const family = groupOf(member);
  if (!family || family.memberships.length < 2) return undefined;
  noticeNewBasis(family);
  return family;
}

/** For reads: refuses a member without an active family. */
export function familyOf(member: Member): Family {
  const family = activeFamilyOf(member);
  if (!family) throw refusal(404, 'family_not_found', 'Семейный рацион недоступен.');
  return family;
}

/** For writes, which may have waited on a phone while the member left or joined another family. */
export function familyToWrite(member: Member, expectedId?: string): Family {
  const family = activeFamilyOf(member);
  if (!family || (expectedId !== undefined && expectedId !== family.id)) {
    throw refusal(403, 'family_membership_mismatch', 'Ты больше не состоишь в этой семье.');
  }
  return family;
}

export function refuseAllButOwner(family: Family, member: Member) {
  if (member !== family.owner) throw refusal(403, 'family_owner_required', 'Это может только глава семьи.');
}

export function raiseFamilyRevision({ revisions, world }: Family, name: 'plan' | 'inventory' | 'dayLog') {
  revisions[name] = world.revisions.after(revisions[name]);
  revisions.global = world.revisions.after(revisions.global);
}

export function raiseProjectionRevision(family: Family, member: Member) {
  const { revisions, world } = family;
  const membership = membershipOf(family, member);
  membership.projectionRevision = world.revisions.after(membership.projectionRevision);
  revisions.global = world.revisions.after(revisions.global);
}

export function fenceOf(family: Family, viewer: Member) {
  return {
    family_plan_revision: family.revisions.plan,
    inventory_revision: family.revisions.inventory,
    member_day_log_revision: family.revisions.dayLog,
    member_projection_revision: membershipOf(family, viewer).projectionRevision,
    global_revision: family.revisions.global,
  };
}
