import { readRecord, readText } from '@/lib/read';

const SIGN_IN_WORDING = /другому аккаунту|войдите|войти|авторизовать/;

export function isSignInFailure(error: unknown): boolean {
  const { name, status, message } = readRecord(error);
  const isRefusedPlan = name === 'PlanRequestError' && (status === 401 || status === 403);
  return isRefusedPlan || SIGN_IN_WORDING.test(readText(message));
}

/** A refused plan and our own checks speak for themselves; the network speaks English. */
export function loadFailureText(error: unknown): string {
  const { name, message } = readRecord(error);
  const isForMember = name === 'PlanRequestError' || /^[А-ЯЁ]/.test(readText(message));
  return isForMember ? readText(message) : 'Не удалось обновить день. Проверь подключение к интернету.';
}
