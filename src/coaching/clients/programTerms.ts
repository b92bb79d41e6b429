/*
 * Checks a reply about the programme's terms and rebuilds it as a typed state, or throws.
 * `validateProgramTerms` tests the member, the document's identity and the four flags first; its
 * type guards then let those values be copied as they are, while the remaining fields go through
 * the shared readers. The state keeps the intro whole, and `visibleProgramTermsIntro` shortens it
 * for display.
 */
import { type JsonRecord, readRecord, readRecords, readText } from '@/lib/read';

/** The trainer programme's terms as they stand for one member. */
export interface ProgramTermsState {
  user_id: string;
  document: {
    version: string;
    sha256: string;
    title: string;
    /** Shown through `visibleProgramTermsIntro`. */
    intro: string;
    documents: { id: string; title: string; text: string }[];
    /** Each may be empty. */
    approval: { authority: string; decision_number: string; decision_date: string; effective_at: string };
    consent_text: string;
    instruction_text: string;
  };
  published: boolean;
  accepted: boolean;
  can_accept: boolean;
  required: boolean;
  accepted_at: string;
}

/**
 * The version and the hash together tie the consent to one text. Both consents are typed as
 * `true`, so a command with either one refused doesn't compile.
 */
export interface ProgramTermsAcceptance {
  request_id: string;
  document_version: string;
  document_sha256: string;
  accepted: true;
  instruction_accepted: true;
}

/**
 * Has to match the intro character for character; if the wording there differs, nothing is cut
 * out.
 */
const HIDDEN_SENTENCES =
  'КБЖУ и тренировки входят в пакет, но не меняют сумму. Применение этой модели требует утверждения документов и ' +
  'подтверждения прав и оценки.';

/** Fails unless the reply is whole and speaks of this member: what is accepted is one exact document. */
export function validateProgramTerms(userId: string, reply: unknown): ProgramTermsState {
  const sent = readRecord(reply);
  const document = readRecord(sent.document);
  // All three tests come before anything is copied, so no partly checked state gets out. An empty
  // `user_id` in the reply fails unless the caller asked with an empty one.
  if (sent.user_id !== userId || !isDocument(document) || !areFlags(sent)) {
    throw new Error('Не удалось подтвердить редакцию условий для этого аккаунта.');
  }
  const approval = readRecord(document.approval);
  return {
    user_id: userId,
    document: {
      version: document.version,
      sha256: document.sha256,
      title: readText(document.title),
      intro: readText(document.intro),
      documents: readRecords(document.documents).map(({ id, title, text }) => ({
        id: readText(id),
        title: readText(title),
        text: readText(text),
      })),
      approval: {
        authority: readText(approval.authority),
        decision_number: readText(approval.decision_number),
        decision_date: readText(approval.decision_date),
        effective_at: readText(approval.effective_at),
      },
      consent_text: readText(document.consent_text),
      instruction_text: readText(document.instruction_text),
    },
    published: sent.published,
    accepted: sent.accepted,
    can_accept: sent.can_accept,
    required: sent.required,
    accepted_at: readText(sent.accepted_at),
  };
}

/**
 * With a string as its pattern `replace` removes the first occurrence only; `trim` then takes the
 * space left at either end.
 */
export const visibleProgramTermsIntro = (intro: string) => intro.replace(HIDDEN_SENTENCES, '').trim();

const isFilled = (value: unknown) => typeof value === 'string' && value !== '';

/**
 * The hash need only be a filled string, its form isn't tested. An empty `documents` array passes,
 * a missing one doesn't.
 */
const isDocument = (document: JsonRecord): document is JsonRecord & { version: string; sha256: string } =>
  isFilled(document.version) && isFilled(document.sha256) && Array.isArray(document.documents);

type Flags = Record<'published' | 'accepted' | 'can_accept' | 'required', boolean>;

/**
 * A flag has to be a real boolean: "true" or 1 fails the whole reply and doesn't count as false.
 */
const areFlags = (sent: JsonRecord): sent is JsonRecord & Flags =>
  [sent.published, sent.accepted, sent.can_accept, sent.required].every((flag) => typeof flag === 'boolean');
