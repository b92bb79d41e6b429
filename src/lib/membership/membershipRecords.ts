/*
 * Fetches the two records of a membership and turns loosely typed answers into objects with a
 * fixed set of fields. Both fetches go through `requestRecord`, and both readers build on
 * `readShared` for the part that the records have in common. The exported types are derived from
 * the readers, so a field added to a reader shows up in its type as well.
 */
import { apiFetch } from '../api/apiAccess';
import type { Sender } from '../api/memberRequest';
import { pathSegment } from '../api/pathSegment';
import { requestJson } from '../api/requestJson';
import { clock } from '../clock';
import { firstText, readRecord, readText, readTextFields } from '../read';
import { endingDeadSession } from '../session/endingDeadSession';

/** The service's two records of a membership. A text that it left out is empty. */
export type MembershipStatus = ReturnType<typeof readMembershipStatus>;
export type MembershipProfile = ReturnType<typeof readMembershipProfile>;

/**
 * A name added to one of these lists is read wherever the list is spread: this one serves both the
 * membership and the user.
 */
const STANDING = ['membership_status', 'member_id', 'member_since'] as const;
const PERSON = ['full_name', 'birth_date', 'phone', 'email'] as const;
const ADDRESS = ['correspondence_address', 'address_line', 'city', 'postal_code', 'country'] as const;
const DECISION = ['decision_at', 'decision_by', 'decision_body', 'decision_reason'] as const;

function readShared(value: unknown) {
  const { state, membership, application } = readRecord(value);
  return {
    state: readText(state),
    membership: readTextFields(membership, ...STANDING, 'registry_status'),
    application: readTextFields(application, 'application_id', 'status', 'submitted_at', ...DECISION),
  };
}

export function readMembershipStatus(value: unknown) {
  const user = readRecord(readRecord(value).user);
  return {
    ...readShared(value),
    user: {
      ...readTextFields(user, 'user_id', ...STANDING, ...PERSON),
      phone_verified: user.phone_verified === true,
    },
  };
}

export function readMembershipProfile(value: unknown) {
  const { summary, profile, available_actions } = readRecord(value);
  // Only a literal true counts as verified, so a missing or odd value leaves the contact
  // unverified.
  const { email_verified, phone_verified } = readRecord(profile);
  return {
    ...readShared(value),
    summary: readTextFields(summary, 'status_title', 'status_subtitle', 'explanation'),
    profile: {
      ...readTextFields(profile, ...PERSON, ...ADDRESS),
      email_verified: email_verified === true,
      phone_verified: phone_verified === true,
    },
    available_actions: {
      can_open_notifications: readRecord(available_actions).can_open_notifications === true,
    },
  };
}

/**
 * The time in the query makes a later request differ in its address, so a cache that goes by
 * address has no older record to give.
 */
function requestRecord(name: 'status' | 'profile', sender: Sender & { userId: string }) {
  return requestJson(`/membership/${name}/${pathSegment(sender.userId)}`, {
    ...sender,
    through: endingDeadSession(apiFetch),
    query: { t: clock.now() },
    // With neither a reason nor a code the refusal still gets a name, such as
    // membership_status_request_failed.
    refusal: ({ reason, code }) => firstText(reason, code, `membership_${name}_request_failed`),
  });
}

export async function fetchMembershipStatus(sender: Sender & { userId: string }): Promise<MembershipStatus> {
  return readMembershipStatus(await requestRecord('status', sender));
}

export async function fetchMembershipProfile(
  sender: Sender & { userId: string },
): Promise<MembershipProfile> {
  return readMembershipProfile(await requestRecord('profile', sender));
}
