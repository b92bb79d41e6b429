export const SECOND_MS = 1000;
export const MINUTE_MS = 60 * SECOND_MS;
export const HOUR_MS = 60 * MINUTE_MS;
export const DAY_MS = 24 * HOUR_MS;

/** The device's clock. Members set it wrong and right again, so it may jump either way. */
export const clock = {
  now: () => Date.now(),
  nowIso: () => new Date(clock.now()).toISOString(),
};

export function pause(durationMs: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, durationMs));
}
