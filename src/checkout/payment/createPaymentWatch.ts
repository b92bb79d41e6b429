import { clock, MINUTE_MS, SECOND_MS } from '@/lib/clock';
import { clamp } from '@/lib/numbers';

/** The least time between the beginnings of two checks. */
const SPACING_MS = 5 * SECOND_MS;
const CHECKS_IN_A_ROW = (2 * MINUTE_MS) / SPACING_MS;

export type CheckReason = 'visible_awaiting_payment' | 'app_returned_active' | 'after_payment_link_opened';

interface Payment {
  /** Whether the money is still to come. */
  isAwaited: () => boolean;
  check: (reason: CheckReason) => Promise<unknown>;
}

/** Asks whether the money has come, for a while after each reason to expect it: a bank may take its time. */
export function createPaymentWatch({ isAwaited, check }: Payment) {
  let lastStartMs = -Infinity;
  let isChecking = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  const stop = () => clearTimeout(timer);

  /** A clock that was set back must not hold the checks up. */
  const dueInMs = () => clamp(lastStartMs + SPACING_MS - clock.now(), 0, SPACING_MS);

  async function refreshPaymentStatus(reason: CheckReason) {
    if (isChecking) return;
    isChecking = true;
    lastStartMs = clock.now();
    await check(reason).finally(() => (isChecking = false));
  }

  function begin(reason: CheckReason, delayMs = 0, checksLeft = CHECKS_IN_A_ROW) {
    stop();
    if (checksLeft === 0 || !isAwaited()) return;
    timer = setTimeout(
      () => {
        begin('visible_awaiting_payment', SPACING_MS, checksLeft - 1);
        void refreshPaymentStatus(reason);
      },
      Math.max(delayMs, dueInMs()),
    );
  }

  return {
    /** Checks as soon as the last check is old enough, and goes on from there. Replaces what was planned. */
    begin: (reason: CheckReason, delayMs?: number) => begin(reason, delayMs),
    stop,
  };
}
