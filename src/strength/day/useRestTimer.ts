import { useState } from 'react';
import { createCountdown } from '@/lib/countdown';

export type StrengthRestTimer = ReturnType<typeof useRestTimer>;

/** One timer for all sets of a day. It runs on while its panel is closed. */
export function useRestTimer(restSeconds: number) {
  const [countdown] = useState(() => createCountdown(restSeconds));
  const [setNumber, setSetNumber] = useState<number | null>(null);
  const [isOpen, setOpen] = useState(false);

  function startRestTimer(afterSet: number) {
    countdown.start(restSeconds);
    setSetNumber(afterSet);
    setOpen(true);
  }

  return {
    countdown,
    restSeconds,
    /** The set that it was started from. */
    setNumber,
    isOpen,
    collapse: () => setOpen(false),
    /** From its own set a press only opens or closes the panel; from any other it starts afresh. */
    press: (pressed: number) => (pressed === setNumber ? setOpen(!isOpen) : startRestTimer(pressed)),
    toggleRestTimer: countdown.toggle,
    resetRestTimer: () => countdown.reset(),
  };
}
