/** Date and time, in the phone's own language unless one is given. What isn't a moment stays as it is. */
export function formatMoment(moment: string | number, locale?: string): string {
  const date = new Date(moment);
  if (Number.isNaN(date.getTime())) return String(moment);
  return date.toLocaleString(locale, {
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });
}
