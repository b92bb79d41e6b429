/** The member knows the place by its chain or by its own name, not by the carrier's code. */
export function cleanPickupTitle(title: string): string {
  const name = title.trim();
  if (/пят[её]р/i.test(name)) return 'Пятерочка';
  if (/перек/i.test(name)) return 'Перекресток';
  const rest = name
    .replace(/^5post\s*•\s*/i, '')
    .replace(/^[a-zа-яё\d]{2,10}\s*[-–—]\s*/i, '')
    .trim();
  return /^[a-zа-яё\d]{2,10}$/i.test(rest) ? '' : rest;
}
