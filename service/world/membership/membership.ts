/*
 * Keeps each member's standing in the cooperative: state, contact data, admission and
 * applications. The record is made at the first `membershipOf` call, empty for guests and
 * newcomers, and already admitted with an approved application for the other roles.
 * `changeContact`, `fileApplication` and `decide` then alter that one record in place, and
 * records.ts reads it. `decide` is where the state, the member number and the newest application
 * are brought into step, so a change of state should go through it.
 */
import { ageFromBirthDate } from '@/lib/birthDate';
import { addDays } from '@/lib/localDay';
import type { IncomeAnswers } from '@/lib/membership/membershipClient';
import { formatRussianPhoneInput } from '@/lib/phone';
import { EXTRAS, extraWithId } from '../extras';
import { memberPart, type Member } from '../member';
import type { Profile } from '../profile';
import { seededProfile } from '../seededProfiles';
import { worldPart } from '../world';
import { NO_INCOME, statementText } from './statement';

/**
 * The names carry meaning: `profileRecord` lets every state that starts with "member_" open
 * notifications, the excluded one included.
 */
export const MEMBER_STATES = [
  'guest',
  'application_submitted',
  'application_rejected',
  'member_active',
  'member_suspended',
  'member_excluded',
] as const;
export type MemberState = (typeof MEMBER_STATES)[number];

export interface Contact {
  full_name?: string;
  phone?: string;
  email?: string;
  birth_date?: string | null;
  correspondence_address?: string;
  address_line?: string;
  city?: string;
  postal_code?: string | null;
  country?: string;
}

/**
 * The decision fields are filled when the application is approved or rejected; one that has only
 * been submitted has none.
 */
interface Application {
  application_id: string;
  status: 'submitted' | 'approved' | 'rejected' | 'membership_closed_by_user';
  submitted_at: string;
  decision_at?: string;
  decision_by?: string;
  decision_body?: string;
  decision_reason?: string;
  /** As it was filed, whatever the contact data have become. */
  text: string;
}

interface Membership {
  state: MemberState;
  /** Makes the status record say "member" in any state, as a back end does whose two records disagree. */
  listedAsMember?: boolean;
  contact: Contact;
  /**
   * Covers the number now in `contact`; changing to another one sets it to false.
   */
  phoneVerified: boolean;
  admission?: { member_id: string; member_since: string };
  /** Newest first. */
  applications: Application[];
}

const SEEDED_NUMBERS = {
  solo: '101',
  ward: '102',
  trainer: '103',
  family: '104',
  family2: '105',
  ward2: '106',
};

/** Theirs follow on those of the main accounts. */
function seededExtra(userId: string) {
  // The number comes from the place in EXTRAS: the first gets 107, the third 109. Reordering the
  // list would change those members' numbers, phones and addresses. The search is by identity, so
  // `extraWithId` has to return the very object that is in the list.
  const extra = extraWithId(userId);
  return { number: String(107 + EXTRAS.findIndex((each) => each === extra)), ...extra };
}

function seededPerson(role: keyof typeof SEEDED_NUMBERS) {
  return { number: SEEDED_NUMBERS[role], ...seededProfile(role)?.basic };
}

const DECIDERS = { decision_by: 'Председатель Совета', decision_body: 'Совет Кооператива' };

/**
 * New numbers start at 1001, well above the seeded ones that start at 101.
 */
export const admissionsOf = worldPart('admissions', () => ({ atOnce: false, nextNumber: 1001 }));

export const membershipOf = memberPart(
  'membership',
  ({ userId, role, email, createdAt, world }): Membership => {
    // A copy of the account's address as it is now. The two can part later, and `profileRecord`
    // calls the email verified only while they are equal.
    const account = { email, country: 'Россия' };
    // These roles have no entry in SEEDED_NUMBERS, so they must leave before the lookup below.
    if (role === 'guest' || role === 'newcomer') {
      return { state: 'guest', contact: account, phoneVerified: false, applications: [] };
    }
    const { number, name, age } = role === 'extra' ? seededExtra(userId) : seededPerson(role);
    // The phone takes its last digits from a three-digit number: "104" ends in 01-04. An age of 10
    // puts the birth date 3835 days before the world's first day, 10.5 × 365.25 rounded. With no
    // age it counts as 0.
    const contact = {
      ...account,
      full_name: name ?? '',
      phone: `+7 900 000-0${number[0]}-${number.slice(1)}`,
      // Half a year from any birthday, so that the age holds when a test moves the clock.
      birth_date: addDays(world.firstDay, -Math.round(((age ?? 0) + 0.5) * 365.25)),
      correspondence_address: `Примерск, ул. Садовая, д. 5, кв. ${number}`,
      address_line: `ул. Садовая, д. 5, кв. ${number}`,
      city: 'Примерск',
    };
    // The id reuses the user id without its "usr_" prefix instead of drawing on the world's
    // `newId`, so it depends on the user alone.
    const application: Application = {
      application_id: `mapp_${userId.slice('usr_'.length)}`,
      status: 'approved',
      submitted_at: createdAt,
      decision_at: createdAt,
      ...DECIDERS,
      text: statementText(contact, NO_INCOME),
    };
    const admission = { member_id: number, member_since: createdAt };
    return { state: 'member_active', contact, phoneVerified: true, admission, applications: [application] };
  },
);

/**
 * A suspended member still counts as a member, and so keeps the number and the admission date.
 */
export const isMemberState = (state: MemberState) =>
  state === 'member_active' || state === 'member_suspended';

export function changeContact(member: Member, changes: Contact) {
  const membership = membershipOf(member);
  const before = membership.contact;
  // An empty string clears the phone, while a missing or null one keeps the old number. The result
  // is spread last, so that an undefined `phone` in `changes` cannot wipe it.
  const phone = changes.phone ? formatRussianPhoneInput(changes.phone) : (changes.phone ?? before.phone);
  // Can only turn true into false: going back to the earlier number later does not bring the
  // verification back.
  membership.phoneVerified &&= phone === before.phone;
  membership.contact = { ...before, ...changes, phone };
}

/** Name and age are the member record's, where it has them. */
export function withMemberRecord(member: Member, profile: Profile): Profile {
  const { full_name, birth_date } = membershipOf(member).contact;
  // The age follows the world's clock, so it grows when the clock passes a birthday. The profile's
  // own age stands in when none can be worked out.
  const age = ageFromBirthDate(birth_date ?? '', member.world.clock.today()) ?? profile.basic.age;
  return { ...profile, basic: { ...profile.basic, name: full_name || profile.basic.name, age } };
}

/**
 * Returns the stored object itself, so a later `decide` changes the status that the caller holds.
 */
export function fileApplication(member: Member, income: IncomeAnswers): Application {
  const membership = membershipOf(member);
  const application: Application = {
    application_id: member.world.newId('mapp_'),
    status: 'submitted',
    submitted_at: member.world.clock.iso(),
    text: statementText(membership.contact, income),
  };
  // Goes to the front because `decide` and the records take the first application as the current
  // one.
  membership.applications.unshift(application);
  membership.state = 'application_submitted';
  return application;
}

/** Moves to `state`; the number and the latest application follow. */
export function decide(
  member: Member,
  state: MemberState,
  given: { member_id?: string; reason?: string } = {},
) {
  const { world } = member;
  const membership = membershipOf(member);
  const [latest] = membership.applications;
  membership.state = state;

  if (isMemberState(state)) {
    // A given number wins, then the one already held, then the next free one; the counter moves
    // only in the last case. Somebody admitted as 1001, then suspended and made active again,
    // keeps both 1001 and the first `member_since`.
    membership.admission = {
      member_id:
        given.member_id ?? membership.admission?.member_id ?? String(admissionsOf(world).nextNumber++),
      member_since: membership.admission?.member_since ?? world.clock.iso(),
    };
  } else {
    // Readmission after this starts afresh, with a new date and, unless one is given, a new
    // number.
    membership.admission = undefined;
  }

  // A guest can be made a member without having applied; there is then no application to update.
  if (!latest) return;
  const status = APPLICATION_STATUS[state];
  // Active and suspended both map to "approved", so suspending a member leaves the original
  // decision and its date alone.
  if (status === latest.status) return;
  latest.status = status;
  if (status === 'approved' || status === 'rejected') {
    // The reason is assigned even when it is undefined, so approving a rejected application
    // removes the old reason.
    Object.assign(latest, DECIDERS, { decision_at: world.clock.iso(), decision_reason: given.reason });
  }
}

const APPLICATION_STATUS: Record<MemberState, Application['status']> = {
  guest: 'membership_closed_by_user',
  application_submitted: 'submitted',
  application_rejected: 'rejected',
  member_active: 'approved',
  member_suspended: 'approved',
  // "approved" would hide the application form from somebody who is no member.
  member_excluded: 'membership_closed_by_user',
};
