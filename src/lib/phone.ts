const digitsOf = (text: string | null | undefined) => (text ?? '').replace(/\D/g, '');

/** The mask of a phone field, "+7 900 123-45-67" or as much of it as is typed. Apply it to every change. */
export function formatRussianPhoneInput(text: string | null | undefined): string {
  const national = digitsOf(text)
    .replace(/^[78]/, '')
    // A prefix typed out of habit after the field's own "+7": no area code begins with 79 or 89.
    .replace(/^[78](?=9)/, '');
  const group = (separator: string, from: number, to: number) =>
    national.length > from ? separator + national.slice(from, to) : '';
  return `+7${group(' ', 0, 3)}${group(' ', 3, 6)}${group('-', 6, 8)}${group('-', 8, 10)}`;
}

/** "+79001234567", or the empty text for a number that is incomplete or not Russian. */
export function normalizeRussianPhoneE164(text: string | null | undefined): string {
  const national = /^(?:[78](\d{10})|(9\d{9}))$/.exec(digitsOf(text));
  return national ? `+7${national[1] ?? national[2]}` : '';
}
