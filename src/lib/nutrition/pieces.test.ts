/*
 * Checks that an egg or apple keeps its piece weight under harmless adjectives, while yolk, juice
 * and frozen fruit get none.
 */
import { pieceOf } from './pieces';

test.each([
  ['Яйцо куриное варёное', 55],
  ['Сырые яйца С1', 55],
  ['Яблоко красное, спелое', 140],
  ['Желток яйца', undefined],
  ['Апельсин свежевыжатый', undefined],
  ['Фрукты свежемороженые', undefined],
])('a piece of «%s» weighs %p g', (name, grams) => expect(pieceOf(name)?.grams).toBe(grams));
