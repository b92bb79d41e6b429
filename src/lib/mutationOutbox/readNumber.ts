/** A finite number, or numeric text. These values are written by machines, so a decimal comma is no number. */
export function readNumber(value: unknown): number | null {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : null;
}

/** A number value, not numeric text, that is whole and from 0 to `max`. */
export function isCount(value: unknown, max = Number.MAX_SAFE_INTEGER): value is number {
  return typeof value === 'number' && Number.isInteger(value) && value >= 0 && value <= max;
}

/** An index or a revision: a number or numeric text that is whole and from 0 to `max`. */
export function readCount(value: unknown, max?: number): number | null {
  const number = readNumber(value);
  return isCount(number, max) ? number : null;
}

export function readPositive(value: unknown): number | null {
  const number = readNumber(value);
  return number !== null && number > 0 ? number : null;
}
