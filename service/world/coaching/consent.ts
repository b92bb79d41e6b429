/*
 * Puts together what a member sees about a trainer's access to their data: the consent in force,
 * its wording and version, and the link, which is null without a trainer.
 */
import type { Member } from '../member';
import { consentOf, linkOfWard } from './links';

export const CONSENT_DOCUMENT = 'coaching_data_access_v1';

const DOCUMENT_TEXT =
  'Тренер видит только отмеченные данные и только пока вас сопровождает. Разрешение можно изменить или отозвать в любой день: новые данные тренер после этого не получит.';

export function consentPayload(member: Member) {
  const link = linkOfWard(member);
  return {
    ...consentOf(member),
    document_version: CONSENT_DOCUMENT,
    document_text: DOCUMENT_TEXT,
    link: link ? { link_id: link.id, trainer_id: link.trainer.userId } : null,
  };
}
