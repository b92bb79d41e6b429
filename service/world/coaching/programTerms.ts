/*
 * Tells a member which program terms apply and whether they have accepted them, and records an
 * acceptance. The current version belongs to the world and the accepted one to the member; the two
 * are compared on each request, so nothing has to be reset when the version changes. termsSummary
 * makes that comparison, and termsPayload builds on it with the full texts and a hash.
 */
import { createHash } from 'node:crypto';
import { memberPart, type Member } from '../member';
import { worldPart } from '../world';
import { raiseRole } from './links';

const TEXTS = {
  title: 'Условия программы для тренеров',
  intro: 'Программа описывает, как тренер сопровождает участников кооператива и как учитывается его участие.',
  documents: [
    {
      id: 'participation',
      title: 'Положение об участии',
      text: 'Тренер составляет тренировки и цели питания для участников, которые сами его выбрали, и отвечает им в приложении. Участие тренера учитывается в его паевом фонде.',
    },
    {
      id: 'personal_data',
      title: 'Работа с данными подопечных',
      text: 'Тренер видит только то, что подопечный разрешил, не хранит эти данные вне приложения и не передаёт их другим. Разрешение можно отозвать в любой день.',
    },
  ],
  consent_text: 'Я прочитал условия программы и принимаю их.',
  instruction_text: 'Я принимаю однократное задание: подготовить отчёт о сопровождении за первый период.',
};

/** A new version asks everybody to accept again. */
export const termsOf = worldPart('programTerms', () => ({ version: '2025-01', published: true }));

/** The version that the member has accepted. */
const acceptanceOf = memberPart(
  'programTermsAcceptance',
  ({ role, createdAt }) =>
    ({
      version: role === 'trainer' ? '2025-01' : null,
      acceptedAt: role === 'trainer' ? createdAt : undefined,
    }) as { version: string | null; acceptedAt?: string },
);

/**
 * Depends on key order as well as on content, because JSON.stringify writes keys in the order they
 * were added.
 */
const sha256 = (content: unknown) => createHash('sha256').update(JSON.stringify(content)).digest('hex');

export function termsSummary(member: Member) {
  const { version, published } = termsOf(member.world);
  // A member who has accepted nothing holds null, which equals no version.
  const accepted = acceptanceOf(member).version === version;
  return { required: !accepted, published, accepted };
}

export function termsPayload(member: Member) {
  const { version, published } = termsOf(member.world);
  const summary = termsSummary(member);
  const approval = published
    ? {
        authority: 'Совет Кооператива',
        decision_number: '14',
        decision_date: '2024-12-20',
        effective_at: '2025-01-01',
      }
    : { authority: '', decision_number: '', decision_date: '', effective_at: '' };
  // The hash covers the version and TEXTS but not the approval, so publishing the terms leaves it
  // unchanged while an edited sentence alters it.
  return {
    user_id: member.userId,
    document: { version, sha256: sha256([version, TEXTS]), ...TEXTS, approval },
    ...summary,
    can_accept: published && !summary.accepted,
    accepted_at: summary.accepted ? acceptanceOf(member).acceptedAt : undefined,
  };
}

export function acceptTerms(member: Member) {
  const { version } = termsOf(member.world);
  // Overwrites the member's record in place, so an earlier acceptance is not kept.
  Object.assign(acceptanceOf(member), { version, acceptedAt: member.world.clock.iso() });
  raiseRole(member);
}
