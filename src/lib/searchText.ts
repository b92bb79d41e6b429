/** For comparing what is searched for with what is there: "Свекла " finds "Свёкла". */
export const searchText = (text: string) =>
  text.trim().toLowerCase().replaceAll('ё', 'е').replace(/\s+/g, ' ');

/** The entries whose words, joined, hold what is searched for. */
export function matching<Entry>(
  entries: Entry[],
  query: string,
  wordsOf: (entry: Entry) => string[],
): Entry[] {
  const wanted = searchText(query);
  return entries.filter((entry) => searchText(wordsOf(entry).join(' ')).includes(wanted));
}
