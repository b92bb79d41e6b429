import { ApiError, quoted } from '@/lib/api/apiError';
import { withoutPage } from '@/lib/api/readAnswer';
import { requestAnswer } from '@/lib/api/requestJson';
import { readText } from '@/lib/read';
import { type AuthSession, authHeadersOf, signedInUserId } from '@/lib/session/authSession';

export async function resetPlanOnService(userId: string): Promise<void> {
  const answer = await requestAnswer('/training/reset', { body: { user_id: userId } });
  if (!answer.ok) throw new ApiError(answer, quoted('PLAN RESET')(answer));
}

/** Throws unless the service holds nothing of this session's account afterwards. */
export async function eraseAccountOnService(session: AuthSession | null): Promise<'erased' | 'unknown'> {
  const answer = await requestAnswer('/dev/user/delete-me-hard', {
    method: 'POST',
    headers: authHeadersOf(session),
  });
  const { ok, status, payload, text } = answer;
  if (ok) return 'erased';

  const given = payload.detail ?? payload.message ?? withoutPage(text);
  const detail = typeof given === 'string' ? readText(given) : JSON.stringify(given);
  if (status === 401) {
    if (/user_not_registered|User account does not exist in auth registry/.test(detail)) return 'unknown';
    if (detail.includes('user_auth_required')) {
      if (!signedInUserId(session)) return 'unknown';
      // The member's token is lost, and their account is still there.
      throw new ApiError(answer, 'Данные не удалены: вход устарел. Войдите по почте заново и повторите.');
    }
  }
  throw new ApiError(answer, detail || `Ошибка удаления: HTTP ${status}`);
}
