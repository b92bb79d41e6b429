/*
 * Gathers a member's standing, links and program terms into one payload that covers both sides of
 * coaching: the trainer they have and the wards they lead. The effective trainer is named only
 * while the link is in force, whereas trainer_id needs no more than a link. The code is left
 * undefined unless the trainer status is active.
 */
import type { Member } from '../member';
import { isInForce, linkOfWard, linksOfTrainer, standingOf } from './links';
import { termsSummary } from './programTerms';

export const CONSENT_VERSION = 'coaching_participation_v1';

const CONSENT_TEXT =
  'Я согласен участвовать в сопровождении: тренер и подопечный видят имена друг друга, а остальные данные подопечный открывает сам и может закрыть в любой день.';

export function rolePayload(member: Member) {
  const { revision, trainerStatus, code, isBlocked, mayNotReturn } = standingOf(member);
  const link = linkOfWard(member);
  const trainerId = link?.trainer.userId ?? null;
  return {
    user_id: member.userId,
    revision,
    trainer_status: trainerStatus,
    trainer_id: trainerId,
    effective_trainer_id: link && isInForce(link) ? trainerId : null,
    ward_list: linksOfTrainer(member).map(({ id, ward }) => ({ user_id: ward.userId, link_id: id })),
    exit_requests: [],
    section_blocked: isBlocked,
    activation_blocked: mayNotReturn,
    code: trainerStatus === 'active' ? code : undefined,
    consent_text: CONSENT_TEXT,
    consent_version: CONSENT_VERSION,
    program_terms: termsSummary(member),
  };
}
