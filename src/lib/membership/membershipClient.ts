/*
 * Asks the service about a person's membership and sends it their profile and their application.
 * Each function hands `requestJson` a path and the wording of a refusal, some also a check of the
 * answer, and where an answer is needed its fields are rebuilt one by one, so that callers get
 * known types. An application leads from the legal bundle to the preview and then to the
 * submission, and the last two both carry the bundle's hash. Nothing is kept here between calls.
 */
import { apiFetch } from '../api/apiAccess';
import type { Sender } from '../api/memberRequest';
import type { Answer } from '../api/readAnswer';
import { requestJson } from '../api/requestJson';
import { journeyFetch } from '../journey/journeyFetch';
import { firstText, readList, readRecord, readText } from '../read';
import { endingDeadSession } from '../session/endingDeadSession';

export interface MembershipReadiness {
  /** In lower case: "member_active" for an active member. */
  state: string;
  /** "membership_status" while an application is under review. */
  next_action: string;
  profile: { full_name: string; phone: string };
}

interface MembershipDocument {
  document_code: string;
  version: string;
  title: string;
  content: string;
  content_sha256: string;
}

export interface MembershipLegalBundle {
  contract: string;
  /** Names this set of documents. The service refuses an application that names an older one. */
  bundle_sha256: string;
  documents: MembershipDocument[];
}

export interface MembershipApplicationPreview {
  contract: string;
  text: string;
  /** Each label is a phrase of the text that names a document. */
  document_links: { label: string; document_code: string }[];
  legal_bundle_sha256: string;
}

/** A field left out keeps its stored value; an empty one clears it. */
export interface MemberContact {
  full_name?: string;
  phone?: string;
  email?: string;
  birth_date?: string;
  correspondence_address?: string;
}

export type IncomeAnswers = ReturnType<typeof buildMembershipApplicationAnswers>;

/**
 * Unlike in `MemberContact`, no field may be left out: an unknown birth date is sent as null, and
 * the other contact fields must be texts.
 */
interface PreviewRequest extends Required<Omit<MemberContact, 'birth_date'>>, IncomeAnswers {
  user_id: string;
  birth_date: string | null;
  legal_bundle_sha256: string;
}

/** Callers search a refusal's message for codes, so a detail that is a record is quoted whole. */
function refusalText({ payload: { detail } }: Answer, fallback: string): string {
  if (detail && typeof detail === 'object') return `${fallback}: ${JSON.stringify(detail)}`;
  return firstText(detail, fallback);
}

/**
 * Works in two steps, as the request's name is known beforehand and the status only once a refusal
 * comes. An application refused with 409 and the detail {"code":"x"} gives:
 * membership_apply_http_409: {"code":"x"}.
 */
const refusedAs = (request: string) => (answer: Answer) =>
  refusalText(answer, `membership_${request}_http_${answer.status}`);

/**
 * The state is put in lower case because `isActiveMember` compares it exactly: "MEMBER_ACTIVE"
 * would otherwise count as not active.
 */
export async function fetchMembershipReadiness(sender: Sender = {}): Promise<MembershipReadiness> {
  const answer = await requestJson('/membership/readiness/me', {
    ...sender,
    refusal: refusedAs('readiness'),
  });
  const profile = readRecord(answer.profile);
  return {
    state: readText(answer.state).toLowerCase(),
    next_action: firstText(answer.next_action, 'complete_profile'),
    profile: { full_name: readText(profile.full_name), phone: readText(profile.phone) },
  };
}

export const isActiveMember = ({ state }: MembershipReadiness) => state === 'member_active';

export async function fetchMembershipLegalBundle(signal?: AbortSignal): Promise<MembershipLegalBundle> {
  const answer = await requestJson('/membership/legal-bundle', {
    signal,
    headers: {},
    // An application has to name its set of documents, so an answer without the hash is turned
    // down instead of being read as empty text. An empty list of documents still passes.
    accept: ({ bundle_sha256, documents }) => readText(bundle_sha256) && Array.isArray(documents),
    refusal: (refused) => refusalText(refused, 'membership_legal_bundle_unavailable'),
  });
  return {
    contract: readText(answer.contract),
    bundle_sha256: readText(answer.bundle_sha256),
    documents: readList(answer.documents).map(readDocument),
  };
}

function readDocument(value: unknown): MembershipDocument {
  const document = readRecord(value);
  return {
    document_code: readText(document.document_code),
    version: readText(document.version),
    title: firstText(document.title, 'Документ'),
    content: readText(document.content),
    content_sha256: readText(document.content_sha256),
  };
}

export async function fetchMembershipApplicationPreview(
  body: PreviewRequest,
  signal?: AbortSignal,
): Promise<MembershipApplicationPreview> {
  const answer = await requestJson('/membership/application/preview', {
    signal,
    body,
    // This has to be checked before the answer is read, since the readers would pass off a missing
    // text or list as an empty one.
    accept: ({ text, document_links }) => readText(text) && Array.isArray(document_links),
    refusal: refusedAs('preview'),
  });
  return {
    contract: readText(answer.contract),
    text: readText(answer.text),
    document_links: readList(answer.document_links)
      .map(readRecord)
      .map((link) => ({ label: readText(link.label), document_code: readText(link.document_code) })),
    legal_bundle_sha256: readText(answer.legal_bundle_sha256),
  };
}

/**
 * The contact is spread as given, so a key that is absent stays absent from the body and its
 * stored value survives. Filling the gaps with empty texts here would clear those values.
 */
export async function upsertMembershipProfile(userId: string, contact: MemberContact): Promise<void> {
  await requestJson('/membership/profile/upsert', {
    through: endingDeadSession(apiFetch),
    body: { user_id: userId, ...contact },
    refusal: refusedAs('profile'),
  });
}

/** The application on the profile tab doesn't ask about income, and answers no to everything. */
export function buildMembershipApplicationAnswers() {
  return {
    has_independent_income: false,
    receives_state_benefits: false,
    receives_pension: false,
    receives_scholarship: false,
  };
}

/** Keep `requestId` until this succeeds: the service then files a repeated application only once. */
export async function submitMembershipApplication(
  userId: string,
  requestId: string,
  legalBundleSha256: string,
  acceptAllTerms: boolean,
): Promise<{ auto_approved: boolean }> {
  const answer = await requestJson('/membership/apply', {
    through: journeyFetch,
    body: {
      user_id: userId,
      request_id: requestId,
      ...buildMembershipApplicationAnswers(),
      accept_all_terms: acceptAllTerms,
      legal_bundle_sha256: legalBundleSha256,
    },
    // Only an explicit false is a refusal; an answer without `ok` counts as success.
    accept: ({ ok }) => ok !== false,
    refusal: refusedAs('apply'),
  });
  // Anything but a literal true, a missing field included, is reported as not approved
  // automatically.
  return { auto_approved: answer.auto_approved === true };
}
