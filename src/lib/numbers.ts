const NO_BREAK_SPACE = '\u00a0';

/** What a member typed into a number field: "72,5", "72.5", "1 200". Anything else is no number. */
export function parseTypedNumber(text: string): number | null {
  const compact = text.replace(/\s/g, '').replace(',', '.');
  return /^-?(\d+\.?\d*|\.\d+)$/.test(compact) ? Number(compact) : null;
}

/** Halves round away from zero, also those that binary fractions put a hair below: 1.005 gives 1.01. */
export function roundTo(value: number, decimals: number): number {
  const scale = 10 ** decimals;
  return (Math.sign(value) * Math.round(Math.abs(value) * scale * (1 + Number.EPSILON))) / scale + 0;
}

export function clamp(value: number, lowest: number, highest: number): number {
  return Math.min(highest, Math.max(lowest, value));
}

/** With a decimal comma and without trailing zeros: "72,5", "80". */
export function formatNumber(value: number, maxDecimals = 1): string {
  return String(roundTo(value, maxDecimals)).replace('.', ',');
}

/** In groups of three digits that never break across lines: "12 400", or with decimals, at most three, "1 000,5". */
export function formatGrouped(value: number, maxDecimals = 0): string {
  return formatNumber(value, maxDecimals).replace(/\B(?=(\d{3})+(,|$))/g, NO_BREAK_SPACE);
}
