import { randomUUID } from 'node:crypto';
import { addDays } from '@/lib/localDay';
import { refusal } from '../frame/answer';
import { EXTRAS, idOfExtra, profileOfExtra } from './extras';
import type { AccountName, Member } from './member';
import { seededProfile } from './seededProfiles';
import type { World } from './world';

const ACCOUNT_NAMES: AccountName[] = ['solo', 'ward', 'ward2', 'trainer', 'family', 'family2', 'guest'];

/** Puts the world's first day on day 2 of week 2: there is a past to show and most of a week ahead. */
const SEEDED_PLAN_AGE_DAYS = 16;

/** "solo" stands for "solo@velmolab.example"; an address stands for itself. */
export const emailOf = (who: string) => (who.includes('@') ? who : `${who}@velmolab.example`);

export function memberByEmail(world: World, who: string): Member {
  const member = world.members.get(emailOf(who));
  if (!member) throw refusal(404, 'member_not_found');
  return member;
}

export function findMemberById(world: World, userId: string): Member | undefined {
  return [...world.members.values()].find((member) => member.userId === userId);
}

export function addMember(world: World, email: string, facts: Partial<Member> = {}): Member {
  const { userId = world.newId('usr_'), accountId = world.newId('acc_') } = facts;
  const member: Member = {
    world,
    email,
    userId,
    accountId,
    role: 'newcomer',
    createdAt: world.clock.iso(),
    profile: null,
    planStartDay: null,
    personalRevision: world.revisions.start(),
    parts: new Map(),
    ...facts,
  };
  world.members.set(email, member);
  return member;
}

export function seedAccounts(world: World) {
  const startDay = addDays(world.firstDay, -SEEDED_PLAN_AGE_DAYS);
  for (const role of ACCOUNT_NAMES) {
    const profile = seededProfile(role);
    addMember(world, emailOf(role), {
      role,
      userId: `usr_${role}`,
      accountId: `acc_${role}`,
      createdAt: `${startDay}T09:00:00.000Z`,
      profile,
      planStartDay: profile && startDay,
    });
  }
  for (const extra of EXTRAS) {
    addMember(world, emailOf(extra.account), {
      role: 'extra',
      userId: idOfExtra(extra),
      accountId: `acc_${extra.account}`,
      createdAt: `${startDay}T09:00:00.000Z`,
      profile: profileOfExtra(extra),
      planStartDay: startDay,
    });
  }
}

/** Signs the member in, and returns what the confirmation of a code answers. */
export function openSession(member: Member) {
  const { world } = member;
  const token = `tok_${randomUUID()}`;
  world.sessions.set(token, { member, signedInAtMs: world.clock.now() });
  return {
    account: {
      user_id: member.userId,
      account_id: member.accountId,
      email: member.email,
      email_verified: true,
      created_at: member.createdAt,
      updated_at: world.clock.iso(),
      last_login_at: world.clock.iso(),
    },
    auth: { access_token: token, token_type: 'bearer' },
  };
}

/** The member's present tokens meet a 401 with that code from now on; a new sign-in works. */
export function refuseTokens(member: Member, code: string) {
  for (const session of member.world.sessions.values()) {
    if (session.member === member) session.refusedWith = code;
  }
}

/** The account is gone with all it held; its address gets a new one next time. */
export function removeMember(member: Member) {
  refuseTokens(member, 'user_not_registered');
  member.world.members.delete(member.email);
}
