import { isLocalDay, type LocalDay, localToday } from './localDay';

/** The mask of a birth date field, "12.03.1990" or as much of it as is typed. Autofill gives "1990-03-12". */
export function formatBirthDateInput(text: string): string {
  const digits = birthDateToInput(text).replace(/\D/g, '');
  return [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4, 8)].filter(Boolean).join('.');
}

/** "1990-03-12", with or without a time, as "12.03.1990". Any other text is only trimmed. */
export function birthDateToInput(text: string): string {
  return text.trim().replace(/^(\d{4})-(\d{2})-(\d{2})[^]*/, '$3.$2.$1');
}

/** The day that "12.03.1990" or "1990-03-12" names; the empty text if the calendar has no such day. */
export function birthDateToIso(text: string): LocalDay | '' {
  const day = text.trim().replace(/^(\d{2})[./-](\d{2})[./-](\d{4})$/, '$3-$2-$1');
  return isLocalDay(day) ? day : '';
}

/** Whole years, from either form of the date. Born on 29 February, one is a year older on 1 March. */
export function ageFromBirthDate(text: string, today = localToday()): number | null {
  const born = birthDateToIso(text);
  if (!born) return null;
  const years = Number(today.slice(0, 4)) - Number(born.slice(0, 4));
  return today.slice(5) < born.slice(5) ? years - 1 : years;
}
