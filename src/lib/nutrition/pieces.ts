import { readText } from '../read';

export interface Piece {
  word: 'яйцо' | 'яблоко' | 'банан' | 'фрукт';
  grams: number;
}

const EGG: Piece = { word: 'яйцо', grams: 55 };

const PIECES: [RegExp, Piece][] = [
  [/^(яйц[оа]|eggs?)$/, EGG],
  [/^(яблок[ои]|apples?)$/, { word: 'яблоко', grams: 140 }],
  [/^(бананы?|bananas?)$/, { word: 'банан', grams: 120 }],
  [/^(груш[аи]|pears?|апельсины?|oranges?|фрукты?)$/, { word: 'фрукт', grams: 130 }],
];

/** What may be said of a food without making another one of it. */
const TRAITS =
  /^((свеж|варен|отварн|курин|столов|отборн|красн|зелен|желт|сладк|спел|крупн|средн|мелк|сыр)(ый|ий|ой|ая|яя|ое|ее|ые|ие)|вкрутую|всмятку|[сc][0-3]|hen|chicken|boiled|raw|fresh)$/;

/**
 * The piece by which members count a food, for its name or id. A dish or a product made of it is weighed, and so is
 * whatever we don't know: 30 g of dried fruit are not 30 fruits.
 */
export function pieceOf(name: unknown): Piece | undefined {
  const words = readText(name)
    .toLowerCase()
    .replaceAll('ё', 'е')
    .split(/[^a-zа-я0-9]+/)
    .filter((word) => word && !TRAITS.test(word));
  const [food = ''] = words;
  return words.length === 1 ? PIECES.find(([pattern]) => pattern.test(food))?.[1] : undefined;
}

export const isEgg = (...names: unknown[]) => names.some((name) => pieceOf(name) === EGG);

export const eggPieces = (grams: number) => (grams > 0 ? Math.max(1, Math.round(grams / EGG.grams)) : 0);
