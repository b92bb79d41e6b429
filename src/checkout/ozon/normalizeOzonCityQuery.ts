/** The same text for every way to type a town's name. */
export const normalizeOzonCityQuery = (text: string | null | undefined): string =>
  (text ?? '').normalize('NFKC').trim().replace(/\s+/g, ' ').toLowerCase();
