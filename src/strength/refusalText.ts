import { failureText, isRefusal, messageOf } from '@/lib/failureText';
import { readRecord } from '@/lib/read';

/** These endpoints word their refusals for the member. A lost connection and an ended sign-in get our words. */
export function refusalText(error: unknown, otherwise: string): string {
  const isWorded = isRefusal(error) && readRecord(error).status !== 401;
  return (isWorded && messageOf(error)) || failureText(error, otherwise);
}
