import { useEffect, useState } from 'react';

/** A wait that is over sooner needs no sign, which would only flash. */
const UNNOTICED_MS = 600;

/** Whether a wait has gone on for long enough to be shown. It starts anew with each `turn`. */
export function useLasting(isWaiting: boolean, forMs = UNNOTICED_MS, turn?: number): boolean {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setHasLasted(true), forMs);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isWaiting, forMs, turn]);
  return isWaiting && hasLasted;
}
