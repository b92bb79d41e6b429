/** A whole number from 0 up, or a text of one. Null and empty text read as 0; what is absent does not. */
export function readPatchInteger(value: unknown): number | null {
  const number = value === null || typeof value === 'string' ? Number(value) : value;
  return typeof number === 'number' && Number.isInteger(number) && number >= 0 ? number : null;
}

/** Refusals are plain errors whose message is the machine code. */
export function ensure(rule: unknown, code: string): asserts rule {
  if (!rule) throw new Error(code);
}

/** The record as it will come back from the disk, and no longer shared with the screen that made it. */
export function jsonCopy<Value extends object>(value: Value, code: string): Value {
  try {
    return JSON.parse(JSON.stringify(value));
  } catch {
    throw new Error(code);
  }
}

export const areDistinct = (values: readonly string[]) => new Set(values).size === values.length;
