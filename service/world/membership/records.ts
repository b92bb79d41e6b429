/*
 * Turns a member's membership into the status, profile and readiness records that the app reads.
 * Each is built afresh from `membershipOf` and alters no field of it. The first two share
 * `standing`, so that state, registry words and latest application agree between them; readiness
 * only says what to do next.
 */
import type { Member } from '../member';
import { isMemberState, type MemberState, membershipOf } from './membership';

/**
 * States without `registry` give an undefined `registry_status`, which JSON leaves out.
 */
const WORDS: Record<MemberState, { title: string; subtitle: string; registry?: string }> = {
  guest: { title: 'Гость', subtitle: 'Заявление ещё не подано.' },
  application_submitted: { title: 'Заявка на рассмотрении', subtitle: 'Совет ответит в течение 30 дней.' },
  application_rejected: { title: 'Заявка отклонена', subtitle: 'Исправьте данные и подайте её заново.' },
  member_active: { title: 'Пайщик', subtitle: 'Членство действует.', registry: 'действует' },
  member_suspended: {
    title: 'Членство приостановлено',
    subtitle: 'Взносы временно не принимаются.',
    registry: 'приостановлен',
  },
  member_excluded: {
    title: 'Членство прекращено',
    subtitle: 'Решение принято общим собранием.',
    registry: 'исключён',
  },
};

/** What the status and the profile have in common. */
function standing(member: Member) {
  // Only the newest application is shown, and setting its `text` to undefined keeps the long
  // statement out of the JSON. A member who has not applied gets no `application`.
  const { state, admission, applications } = membershipOf(member);
  return {
    state,
    membership: {
      membership_status: isMemberState(state) ? 'member' : 'guest',
      registry_status: WORDS[state].registry,
      ...admission,
    },
    application: applications[0] && { ...applications[0], text: undefined },
  };
}

export function statusRecord(member: Member) {
  const { contact, phoneVerified, admission, listedAsMember } = membershipOf(member);
  const { full_name, phone, email, birth_date } = contact;
  const common = standing(member);
  // The flag reaches only the `user` part. A guest with it set reads "member" there and still
  // "guest" under `membership`, which is the disagreement it exists to produce.
  const membership_status = listedAsMember ? 'member' : common.membership.membership_status;
  return {
    ...common,
    user: {
      user_id: member.userId,
      membership_status,
      ...admission,
      full_name,
      phone,
      phone_verified: phoneVerified,
      email,
      birth_date,
    },
  };
}

export function profileRecord(member: Member) {
  // The email counts as verified while the contact address equals the account's, so editing either
  // one can change the answer without any stored flag.
  const { state, contact, phoneVerified } = membershipOf(member);
  return {
    ...standing(member),
    summary: { status_title: WORDS[state].title, status_subtitle: WORDS[state].subtitle },
    profile: { ...contact, email_verified: contact.email === member.email, phone_verified: phoneVerified },
    available_actions: { can_open_notifications: state.startsWith('member_') },
  };
}

export function readinessRecord(member: Member) {
  const { state, contact } = membershipOf(member);
  // A waiting applicant is sent to the status; guests, rejected applicants and excluded members go
  // to the profile form, from which they can apply. Active and suspended members have nothing to
  // do.
  const beforeAdmission = state === 'application_submitted' ? 'membership_status' : 'complete_profile';
  return {
    state,
    next_action: isMemberState(state) ? 'none' : beforeAdmission,
    profile: { full_name: contact.full_name ?? '', phone: contact.phone ?? '' },
  };
}
