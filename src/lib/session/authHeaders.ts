/*
 * Turns the stored session, read anew on each call, into request headers for whoever is signed in
 * or for one named user; a failed read counts as a guest.
 */
import { log } from '../log';
import { readText } from '../read';
import { type AuthHeaders, authHeadersOf, getAuthSession, signedInUserId } from './authSession';
import { WrongMemberError } from './wrongMemberError';

/** Empty for a guest. */
export async function getAuthHeaders(): Promise<AuthHeaders> {
  const session = await getAuthSession();
  // The token is represented only by its presence and length, since it must not reach the log.
  log.debug('AUTH DEBUG', {
    logged_in: session?.logged_in,
    user_id: session?.user_id,
    has_token: Boolean(session?.access_token),
    token_len: session?.access_token?.length ?? 0,
    token_type: session?.token_type,
  });
  return authHeadersOf(session);
}

/** Headers for acting as this user and no other. The errors' messages are meant for the member. */
export async function getAuthHeadersForUser(userId: string): Promise<AuthHeaders> {
  if (!readText(userId)) throw new WrongMemberError('Не найден user_id профиля.');
  const session = await getAuthSession();
  const headers = authHeadersOf(session);
  // Has to come before the comparison: a guest's id is empty and would otherwise be reported as
  // another account.
  if (!headers.Authorization || !signedInUserId(session)) {
    throw new WrongMemberError('Нужно войти по email в профиле, чтобы загрузить план и прогресс.');
  }
  if (signedInUserId(session) !== readText(userId)) {
    throw new WrongMemberError(
      'Локальный профиль относится к другому аккаунту. Открой профиль и войди заново.',
    );
  }
  return headers;
}
