import { isRefusal, isWordedForMember, messageOf } from '@/lib/failureText';

/** What the service or the app has to say. A lost connection has only the platform's English, which helps nobody. */
export function failureText(error: unknown, fallback = 'Попробуй ещё раз.'): string {
  return isRefusal(error) || isWordedForMember(error) ? messageOf(error) : fallback;
}
