/*
 * Sorts a caught load error into a sign-in matter or a text for the error line.
 */
import { isWordedForMember, messageOf } from '@/lib/failureText';
import { readRecord } from '@/lib/read';

const SIGN_IN_WORDING = /другому аккаунту|войдите|войти|авторизовать/;

export function isSignInFailure(error: unknown): boolean {
  const { name, status } = readRecord(error);
  // The status counts only together with this name: a PlanRequestError with 500 is left to the
  // wording test.
  const isRefusedPlan = name === 'PlanRequestError' && (status === 401 || status === 403);
  return isRefusedPlan || SIGN_IN_WORDING.test(messageOf(error));
}

/** A refused plan and our own checks speak for themselves; the network speaks English. */
export function loadFailureText(error: unknown): string {
  const isForMember = readRecord(error).name === 'PlanRequestError' || isWordedForMember(error);
  return isForMember ? messageOf(error) : 'Не удалось обновить день. Проверь подключение к интернету.';
}
