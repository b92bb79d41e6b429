import { useState } from 'react';
import type { useCoachingMode } from '../mode/useCoachingMode';

/** Whether the member's coaching has ended while this surface was there to see it, and they haven't been told on it. */
export function useEnding({ cachedState, cachedMode }: ReturnType<typeof useCoachingMode>) {
  const userId = cachedState?.user_id ?? '';
  const place = `${userId}:${cachedState?.revision}`;
  const [coachedUser, setCoachedUser] = useState('');
  const [dismissed, setDismissed] = useState('');

  const seen = cachedMode === 'coached' || !userId ? userId : coachedUser;
  if (seen !== coachedUser) setCoachedUser(seen);

  return {
    hasEnded: cachedMode === 'independent' && seen === userId && dismissed !== place,
    dismiss: () => setDismissed(place),
  };
}
