/** The words of a food's name, or of what a member typed, in the form in which they are compared. */
export function wordsOf(text: string): string[] {
  return (
    text
      .toLowerCase()
      .replaceAll('ё', 'е')
      .match(/[\p{L}\d]+/gu) ?? []
  );
}

/** Without its ending, so that «курица» finds «куриная» and «яйца» finds «яйцо». */
export function stemOf(word: string): string {
  return word.slice(0, Math.max(3, word.length - 2));
}
