/** A heading and its clauses. */
export type Section = readonly [heading: string, ...clauses: string[]];

/** Each section as a block of lines: "2. Heading", "2.1. First clause." */
export function numberedSections(sections: readonly Section[], word = ''): string[] {
  return sections.map(([heading, ...clauses], index) =>
    [
      `${word}${index + 1}. ${heading}`,
      ...clauses.map((clause, at) => `${index + 1}.${at + 1}.\t${clause}`),
    ].join('\n'),
  );
}

export const DIVIDER = '____________________';
