/*
 * Pins both hashes to known results; 2 ** 31 would come out negative if the hash were signed.
 */
import { fnv1a, stringHash } from './hash';

test('the hashes give their published values, which stored keys rely on', () => {
  expect(['', 'a', 'foobar'].map((text) => fnv1a(text))).toEqual([0x811c9dc5, 0xe40c292c, 0xbf9cf968]);
  expect(['hello', 'polygenelubricants'].map(stringHash)).toEqual([99162322, 2 ** 31]);
});
