import { useEffect, useState } from 'react';

/** A wait that is over sooner needs no sign, which would only flash with every tick. */
const UNNOTICED_MS = 600;

/** Whether a wait has gone on for long enough to be shown. */
export function useLasting(isWaiting: boolean): boolean {
  const [hasLasted, setHasLasted] = useState(false);
  useEffect(() => {
    if (!isWaiting) return;
    const timer = setTimeout(() => setHasLasted(true), UNNOTICED_MS);
    return () => {
      clearTimeout(timer);
      setHasLasted(false);
    };
  }, [isWaiting]);
  return isWaiting && hasLasted;
}
