import { readRecord, readText } from '@/lib/read';

export const SIGN_IN_LINE = 'Чтобы получить план тренировок и питания, нужно авторизовать почту в профиле.';

export function failureText(error: unknown, fallback = String(error)): string {
  return readText(readRecord(error).message) || fallback;
}

/** The service was reached, and answered with a failure. */
export function isRefusal(error: unknown): boolean {
  return typeof readRecord(error).status === 'number';
}
