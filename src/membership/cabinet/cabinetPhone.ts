const digitsOf = (text: string) => text.replace(/\D/g, '');

/** The form that the cabinet sends: "79991234567", or as much of it as is typed. */
export function extractRuPhoneDigits(text: string): string {
  const digits = digitsOf(text);
  if (!digits) return '';
  // A prefix typed out of habit after the field's own "+7": no area code begins with 79 or 89.
  const national = digits.replace(/^[78]/, '').replace(/^[78](?=9)/, '');
  return `7${national.slice(0, 10)}`;
}

export const isCompletePhone = (text: string) => extractRuPhoneDigits(text).length === 11;

/** "+7 (999) 123-45-67", or as much of it as is typed. */
export function normalizeRuPhoneInput(text: string): string {
  const digits = extractRuPhoneDigits(text);
  if (!digits) return '+7 ';
  const group = (before: string, from: number, to: number) =>
    digits.length > from ? before + digits.slice(from, to) : '';
  return `+7${group(' (', 1, 4)}${digits.length >= 4 ? ')' : ''}${group(' ', 4, 7)}${group('-', 7, 9)}${group('-', 9, 11)}`;
}

/** Erasing a sign of the mask erases the digit before it, or the mask would put the sign back for ever. */
export function phoneAfterTyping(before: string, typed: string): string {
  const isSignErased = typed.length < before.length && digitsOf(typed) === digitsOf(before);
  if (!isSignErased) return normalizeRuPhoneInput(typed);
  const erasedAt = [...before].findIndex((sign, index) => sign !== typed[index]);
  // The first digit is the country's, and stays.
  const head = digitsOf(typed.slice(0, erasedAt)).replace(/(\d)\d$/, '$1');
  return normalizeRuPhoneInput(head + typed.slice(erasedAt));
}
