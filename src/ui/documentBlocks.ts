export interface DocumentBlock {
  kind: 'heading' | 'paragraph' | 'item' | 'divider';
  text: string;
}

const MAX_HEADING_LENGTH = 120;
const SECTION_START = /^(\d+[.)] |(Глава|Раздел|Статья|Приложение) (№ ?)?[\dIVX]+)/;
const BULLET = /^[•–—-] /;

/** A numbered line that ends like a sentence is a clause, not a heading. */
function isHeading(line: string): boolean {
  if (line.length > MAX_HEADING_LENGTH || /[.,;:]$/.test(line)) return false;
  const isCapitals = /^«?[А-ЯЁ]{2}/.test(line) && line === line.toUpperCase() && !/\d{4}/.test(line);
  return isCapitals || SECTION_START.test(line);
}

function readBlock(line: string): DocumentBlock {
  if (/^_{3,}$/.test(line)) return { kind: 'divider', text: '' };
  if (BULLET.test(line)) return { kind: 'item', text: line.replace(BULLET, '') };
  if (/^[а-яё].*[;.]$/.test(line)) return { kind: 'item', text: line };
  return { kind: isHeading(line) ? 'heading' : 'paragraph', text: line };
}

/** Finds the structure of a plain text: each line is a block, and a line of underscores divides. */
export function documentBlocks(text: string): DocumentBlock[] {
  return text
    .split('\n')
    .map((line) => line.replace(/\t+/g, ' ').trim())
    .filter(Boolean)
    .map(readBlock);
}
