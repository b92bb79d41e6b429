import { refusal } from '../../frame/answer';
import { findMemberById } from '../accounts';
import type { Member } from '../member';
import { consentOf, isInForce, linksOfTrainer, standingOf, type CoachingLink, type Scope } from './links';

export interface WardAccess {
  ward: Member;
  isOwn: boolean;
  /** Of the trainer who asks; a member's own data needs none. */
  link?: CoachingLink;
  may(scope: Scope): boolean;
}

const denied = () => refusal(403, 'coaching_access_denied');

/** Everybody may see their own; another's only the trainer whose link is in force. */
export function accessTo(caller: Member, wardId: string): WardAccess {
  if (wardId === caller.userId) return { ward: caller, isOwn: true, may: () => true };
  const ward = findMemberById(caller.world, wardId);
  const link = linksOfTrainer(caller).find((each) => each.ward === ward);
  if (!ward || !link || !isInForce(link) || standingOf(caller).isBlocked) throw denied();
  const { scopes } = consentOf(ward);
  return { ward, isOwn: false, link, may: (scope) => scopes.includes(scope) };
}

export function accessWith(caller: Member, wardId: string, scope: Scope): WardAccess {
  const access = accessTo(caller, wardId);
  if (!access.may(scope)) throw denied();
  return access;
}

export function trainerAccess(caller: Member, wardId: string): WardAccess & { link: CoachingLink } {
  const access = accessTo(caller, wardId);
  if (!access.link) throw denied();
  return { ...access, link: access.link };
}

export function refuseStale(sent: unknown, current: unknown) {
  if (sent !== current) throw refusal(409, 'coaching_revision_conflict');
}

/** A write names the link and the consent that its screen was drawn for. */
export function refuseOtherConsent(
  { ward, link }: WardAccess,
  sent: { link_id: string | null; consent_revision: number | null },
) {
  refuseStale(sent.link_id, link?.id ?? null);
  refuseStale(sent.consent_revision, link ? consentOf(ward).revision : null);
}
