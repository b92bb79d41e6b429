/**
 * Readers for the values of an address. Anybody can write a link, so each is read as what it must be before it is
 * shown or sent; what is anything else counts as absent. None of them throws.
 */
import { isLocalDay, type LocalDay } from './localDay';
import { readLenientNumber, readText, readWholeNumber } from './read';

/** What `useLocalSearchParams` gives. `Params` names what the screen's own openers send. */
export type Address<Params = Record<string, unknown>> = { readonly [Name in keyof Params]?: unknown };

/** Fit to be shown, and no more. The router gives a list for a parameter that is repeated: the first counts. */
export const addressText = (value: unknown): string => readText(Array.isArray(value) ? value[0] : value);

/** Fit for a path, a query or a storage key; else empty. */
export function addressId(value: unknown): string {
  const text = addressText(value);
  return /^\w[\w.:@-]{0,199}$/.test(text) ? text : '';
}

export function addressChoice<Choice extends string>(
  value: unknown,
  choices: readonly Choice[],
): Choice | null {
  return choices.find((choice) => choice === addressText(value)) ?? null;
}

/** A time of day after the date is left off. */
export function addressDay(value: unknown): LocalDay | null {
  const day = addressText(value).slice(0, 10);
  return isLocalDay(day) ? day : null;
}

/** From 0 to `highest`, with a decimal point or comma. */
export function addressNumber(value: unknown, highest: number): number | null {
  const number = readLenientNumber(addressText(value));
  return number !== null && number >= 0 && number <= highest ? number : null;
}

/** From 0 to `highest`. */
export function addressWholeNumber(value: unknown, highest: number): number | null {
  return readWholeNumber(addressNumber(value, highest));
}

/** Plain or percent-encoded JSON, else undefined. Its fields still have to be read. */
export function addressJson(value: unknown): unknown {
  const text = addressText(value);
  // The plain text is tried first: decoding would break on the "%" of "Творог 5%".
  for (const decode of [String, decodeURIComponent]) {
    try {
      return JSON.parse(decode(text), withoutTraps);
    } catch {}
  }
  return undefined;
}

/** A record with a `toString` of its own makes `Number` and every template throw. */
const withoutTraps = (name: string, value: unknown) => (name === 'toString' ? undefined : value);
