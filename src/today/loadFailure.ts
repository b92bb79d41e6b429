import { hasDecided } from '@/lib/api/hasDecided';
import { isWordedForMember, messageOf } from '@/lib/failureText';
import { readRecord } from '@/lib/read';

const SIGN_IN_WORDING = /другому аккаунту|войдите|войти|авторизовать/;

export function isSignInFailure(error: unknown): boolean {
  const { name, status } = readRecord(error);
  const isRefusedPlan =
    name === 'PlanRequestError' && (status === 401 || status === 403) && hasDecided(error);
  return isRefusedPlan || SIGN_IN_WORDING.test(messageOf(error));
}

export function loadFailureText(error: unknown): string {
  return isWordedForMember(error)
    ? messageOf(error)
    : 'Не удалось обновить день. Проверь подключение к интернету.';
}
