/** Chance for jitter and for telling ids apart; not for secrets. A test replaces `fraction`. */
export const random = {
  /** From 0 up to, not including, 1. */
  fraction: () => Math.random(),
};

export function randomDigits(count: number, base: 16 | 36): string {
  return Array.from({ length: count }, () => Math.floor(random.fraction() * base).toString(base)).join('');
}
