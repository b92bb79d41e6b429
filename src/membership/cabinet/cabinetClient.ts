/*
 * Sends the cabinet's changes to the service: contact data, an application and the closing of a
 * membership. Each request goes through a fetch wrapped in endingDeadSession and names the
 * function that words a refusal. Applications use the wording that keeps the codes, because their
 * caller chooses its alert by them.
 */
import { apiFetch } from '@/lib/api/apiAccess';
import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { journeyFetch } from '@/lib/journey/journeyFetch';
import type { IncomeAnswers, MemberContact } from '@/lib/membership/membershipClient';
import { type MembershipProfile, readMembershipProfile } from '@/lib/membership/membershipRecords';
import { firstText } from '@/lib/read';
import { endingDeadSession } from '@/lib/session/endingDeadSession';

export interface CabinetContact extends MemberContact {
  address_line?: string;
  city?: string;
  /**
   * Null and undefined differ here: null is sent as an empty code, while undefined leaves the
   * field out and the stored code alone.
   */
  postal_code?: string | null;
  country?: string;
}

interface CabinetApplication extends IncomeAnswers {
  request_id: string;
  income_statement: string;
  /**
   * The literal type makes an application without acceptance a type error.
   */
  accept_all_terms: true;
  legal_bundle_sha256: string;
}

/**
 * The status comes last, so that a refusal without any words still reads as something, such as
 * "HTTP 500".
 */
const inWords = ({ reason, code, text, status }: Answer) => firstText(reason, code, text, `HTTP ${status}`);

/** The caller searches the message for codes, so a detail that is a record is quoted whole. */
const withCodes = (answer: Answer) =>
  answer.payload.detail instanceof Object ? JSON.stringify(answer.detail) : inWords(answer);

export async function saveContact(userId: string, contact: CabinetContact): Promise<MembershipProfile> {
  const answer = await requestJson('/membership/profile/upsert', {
    userId,
    through: endingDeadSession(apiFetch),
    body: { user_id: userId, ...contact },
    refusal: inWords,
  });
  return readMembershipProfile(answer);
}

/** The phone is saved first: the service takes the personal data from the member record. */
export async function sendApplication(
  userId: string,
  phone: string,
  application: CabinetApplication,
): Promise<void> {
  // Awaited by itself: if it fails, the application is not sent at all.
  await requestJson('/membership/profile/upsert', {
    userId,
    through: endingDeadSession(apiFetch),
    body: { user_id: userId, phone },
    refusal: withCodes,
  });
  await requestJson('/membership/apply', {
    userId,
    through: endingDeadSession(journeyFetch),
    body: { user_id: userId, ...application },
    // An answer can say "ok: false" in its body, which is no success. One that has no such field
    // passes.
    accept: ({ ok }) => ok !== false,
    refusal: withCodes,
  });
}

export async function requestClosing(userId: string): Promise<void> {
  await requestJson('/membership/close', {
    userId,
    through: endingDeadSession(apiFetch),
    body: { user_id: userId, reason: 'Закрытие членства по запросу пользователя' },
    refusal: inWords,
  });
}
