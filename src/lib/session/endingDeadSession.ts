import type { apiFetch } from '../api/apiAccess';
import { handleAuthFailureResponse } from './authSessionService';

/** The service no longer knows the token, and the session has been ended. */
export class SessionEndedError extends Error {}

/** For a request's `through`. Any other refusal reaches the caller. */
export const endingDeadSession =
  (send: typeof apiFetch): typeof apiFetch =>
  async (address, init) => {
    const response = await send(address, init);
    if (response.status !== 401) return response;
    const unread = response.clone();
    if ((await handleAuthFailureResponse(response)).handled) throw new SessionEndedError();
    return unread;
  };
