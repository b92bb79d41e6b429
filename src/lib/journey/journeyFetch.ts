/*
 * Passes requests on to `apiFetch` and, for the three listed endings, emits a started step and
 * later its outcome. The emitter is captured before the request, so both events are tied to the
 * member session in which it began.
 */
import { apiFetch } from '../api/apiAccess';
import { isRecord } from '../read';
import { bindJourneyToSession, journey } from './journey';
import type { JourneyStep } from './journeyEvent';

const STEPS: [ending: string, step: JourneyStep][] = [
  ['/auth/email/request-code', 'email_request'],
  ['/auth/email/confirm-code', 'email_confirm'],
  ['/membership/apply', 'application'],
];

/** `apiFetch` that also records how a step of signing in or joining went. It never delays or alters the answer. */
export async function journeyFetch(address: string, init?: RequestInit): Promise<Response> {
  // Compares the end of the whole address, so one with a query after the path goes through
  // unrecorded.
  const step = STEPS.find(([ending]) => address.endsWith(ending))?.[1];
  if (!step) return apiFetch(address, init);

  bindJourneyToSession();
  const emit = journey.capture();
  const finish = (succeeded: boolean) => emit('registration_step', step, succeeded ? 'succeeded' : 'failed');
  emit('registration_step', step, 'started');
  try {
    const response = await apiFetch(address, init);
    // Not awaited, so the caller need not wait for the body to be parsed.
    void isSuccess(response).then(finish, () => finish(false));
    return response;
  } catch (error) {
    finish(false);
    throw error;
  }
}

async function isSuccess(response: Response): Promise<boolean> {
  if (!response.ok) return false;
  // Reads a clone, because the caller still has to read the body itself.
  const body: unknown = await response.clone().json();
  return isRecord(body) && body.ok !== false && !body.error;
}
