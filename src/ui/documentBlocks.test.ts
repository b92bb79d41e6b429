/*
 * Checks which kind of block a single line becomes, while the blank lines around it yield none.
 */
import { documentBlocks } from './documentBlocks';

// "3.1." opens no heading because a digit, not a space, follows its first dot. The line with ИНН
// is in capitals, but its run of digits rules it out.
test.each([
  ['УСТАВ КООПЕРАТИВА', 'heading'],
  ['«МОДУЛЬ ОБЕСПЕЧЕНИЯ»', 'heading'],
  ['Глава 2. Цели', 'heading'],
  ['12) Электронная подпись', 'heading'],
  ['3. Взносы', 'heading'],
  ['3.1.\tВзносы бывают двух видов', 'paragraph'],
  ['3. Я согласен на обмен документами.', 'paragraph'],
  ['Приложение помогает планировать питание', 'paragraph'],
  ['ИНН 0000000000', 'paragraph'],
  ['•\tпаевой взнос', 'item'],
  ['найти и исправить ошибки;', 'item'],
  ['________', 'divider'],
])('the line "%s" of a document is a %s', (line, kind) => {
  expect(documentBlocks(`\r\n${line}\r\n\r\n`).map((block) => block.kind)).toEqual([kind]);
});
