/*
 * Property test that checks the hand-made count against Buffer's on random strings.
 */
import fc from 'fast-check';
import { utf8ByteLength } from './utf8ByteLength';

test('the count agrees with the encoded text, broken surrogate pairs included', () => {
  // The last two units form a pair only when adjacent and in this order.
  const unit = fc.constantFrom('\u007f', '\u0080', 'ж', '\u07ff', '\u0800', '\uffff', '\ud83e', '\udd66');
  fc.assert(fc.property(fc.string({ unit }), (text) => utf8ByteLength(text) === Buffer.byteLength(text)));
});
