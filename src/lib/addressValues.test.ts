import {
  addressChoice,
  addressDay,
  addressId,
  addressJson,
  addressNumber,
  addressText,
  addressWholeNumber,
} from './addressValues';
import { readRecord, readText } from './read';

const kcal = (value: unknown) => addressNumber(value, 20_000);
const index = (value: unknown) => addressWholeNumber(value, 6);
const mode = (value: unknown) => addressChoice(value, ['food', 'training']);

test.each<[unknown, unknown, (value: unknown) => unknown]>([
  [[' Обед ', 'Ужин'], 'Обед', addressText],
  ['usr_solo', 'usr_solo', addressId],
  ['..', '', addressId],
  ['a/b?c', '', addressId],
  ['2026-03-11T09:30', '2026-03-11', addressDay],
  ['2026-02-30', null, addressDay],
  ['72,5', 72.5, kcal],
  ['', null, kcal],
  ['-1', null, kcal],
  ['1e308', null, kcal],
  ['0', 0, index],
  ['1.5', null, index],
  ['7', null, index],
  ['food', 'food', mode],
  ['constructor', null, mode],
])('%p in an address reads as %p', (value, read, reader) => {
  expect(reader(value)).toBe(read);
});

test('a record where a text or a number belongs throws nothing and shows nothing', () => {
  expect([{}, { toString: 1 }, [{ toString: 1 }]].map(readText)).toEqual(['', '', '']);
  expect(Number(readRecord(addressJson('{"grams":{"toString":1}}')).grams)).toBeNaN();
});
