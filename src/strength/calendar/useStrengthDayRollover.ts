import { useEffect, useRef, useState } from 'react';
import { SECOND_MS } from '@/lib/clock';
import { localToday } from '@/lib/localDay';
import { appState } from '@/platform/appState';
import { useLatest } from '@/ui/useLatest';
import { useOnFocus } from '@/ui/useOnFocus';
import { useOnForeground } from '@/ui/useOnForeground';

const CHECK_EVERY_MS = 30 * SECOND_MS;

/** The function it gives remembers a day, and says whether that is another than the last. */
function createStrengthDayClock(knownDay: string) {
  return (day: string) => {
    const isNew = day !== knownDay;
    knownDay = day;
    return isNew;
  };
}

/** Tells of a new local day once, and only while the member looks at the screen. */
export function useStrengthDayRollover(firstDay: string, onRollover: (day: string) => void) {
  const [advance] = useState(() => createStrengthDayClock(firstDay));
  const isFocused = useRef(false);

  const check = useLatest(() => {
    const day = localToday();
    if (isFocused.current && appState.isActive() && advance(day)) onRollover(day);
  });

  useOnFocus(
    () => {
      isFocused.current = true;
      check();
    },
    () => {
      isFocused.current = false;
    },
  );
  useOnForeground(check);
  useEffect(() => {
    const timer = setInterval(check, CHECK_EVERY_MS);
    return () => clearInterval(timer);
  }, [check]);
}
