/** For comparing what is searched for with what is there, letter by letter: "ё" is not "е". */
export const searchText = (text: string) => text.trim().toLowerCase();

/** The entries whose words, joined, hold what is searched for. */
export function matching<Entry>(
  entries: Entry[],
  query: string,
  wordsOf: (entry: Entry) => string[],
): Entry[] {
  const wanted = searchText(query);
  return entries.filter((entry) => searchText(wordsOf(entry).join(' ')).includes(wanted));
}
