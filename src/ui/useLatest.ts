import { useCallback, useLayoutEffect, useRef } from 'react';

/** A function that never changes and always calls the newest `callback`, so effects needn't restart for it. */
export function useLatest<Args extends unknown[], Result>(callback: (...args: Args) => Result) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current(...args), []);
}
