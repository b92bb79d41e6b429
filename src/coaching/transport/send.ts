import { withDeadline } from '@/lib/api/deadline';
import { JSON_CONTENT, memberRequest } from '@/lib/api/memberRequest';
import { isWebPage } from '@/lib/api/readAnswer';
import { SECOND_MS } from '@/lib/clock';
import { type JsonRecord, parseJson, parseJsonOrThrow, readRecord, readText } from '@/lib/read';
import { authHeadersOf, loadAuthSession, signedInUserId } from '@/lib/session/authSession';
import { watchMember } from '@/lib/session/memberTurn';
import { WrongMemberError } from '@/lib/session/wrongMemberError';
import type { CoachingSend } from '../clients/coachingSend';
import { DataError } from '../clients/dataError';
import { programTermsMessages } from '../clients/programTermsMessages';
import { ScheduleError } from '../clients/scheduleError';

/** The session reads and the answer's body included. */
const TIME_LIMIT_MS = 15 * SECOND_MS;
const PROGRAM_TERMS = 'program-terms';

/** Whoever is signed in is not the one the request belongs to. Its status has callers treat it as a lost sign-in. */
class CoachingAccountError extends WrongMemberError {
  readonly status = 401;

  constructor() {
    super('Аккаунт изменился. Откройте экран заново.');
  }
}

/** A refusal with words of its own. */
class CoachingRefusal extends Error {
  constructor(
    message: string,
    readonly status: number,
    readonly code: string,
  ) {
    super(message);
  }
}

/** The coaching area's one way to the service. The clients check the shape of what it gives. */
export const send: CoachingSend = async (path, body, expectedUser) => {
  const limit = new AbortController();
  const timer = setTimeout(() => limit.abort(), TIME_LIMIT_MS);
  try {
    return await withDeadline({ timeoutMs: null, signal: limit.signal }, (signal) =>
      exchange(path, body, expectedUser, signal),
    );
  } finally {
    clearTimeout(timer);
  }
};

async function exchange(
  path: string,
  body: object | undefined,
  expectedUser: string | undefined,
  signal: AbortSignal,
): Promise<unknown> {
  const isSameMember = watchMember();
  const token = expectedUser ? await tokenOf(expectedUser) : '';
  const headers = token ? { Authorization: `Bearer ${token}` } : authHeadersOf(await loadAuthSession());
  // No change may leave with the token of a member who signed in during the reads above, nor without any: it would be
  // refused, and some changes are given up then.
  if (body && !(headers.Authorization && isSameMember())) throw new CoachingAccountError();

  const address = `/coaching${path && `/${path}`}`;
  const response = await memberRequest(address, { body, headers, moreHeaders: JSON_CONTENT, signal });
  const text = await response.text();
  if (path === PROGRAM_TERMS && expectedUser && (await tokenOf(expectedUser)) !== token) {
    throw new CoachingAccountError();
  }
  if (response.ok) return parseJsonOrThrow(text);
  const refusal = refusalOf(path, response.status, readRecord(parseJson(text)));
  // A gateway's page, where the errors of the other requests have it: whoever holds a change keeps it then.
  throw isWebPage(text) ? Object.assign(refusal, { payload: { _raw: text } }) : refusal;
}

async function tokenOf(userId: string): Promise<string> {
  const session = await loadAuthSession();
  const token = readText(session?.access_token);
  if (signedInUserId(session) !== userId || !token) throw new CoachingAccountError();
  return token;
}

function refusalOf(path: string, status: number, { error }: JsonRecord): Error {
  const code = readText(error);
  const termsMessage = programTermsMessages.get(code);
  if (termsMessage) return new CoachingRefusal(termsMessage, status, code);
  if (path === 'trainer-reviews' && code === 'coaching_public_text_profanity') {
    return new CoachingRefusal('Уберите ненормативную лексику из имени или отзыва.', status, code);
  }
  return path.startsWith('schedule/') ? new ScheduleError(status, code) : new DataError(status);
}
