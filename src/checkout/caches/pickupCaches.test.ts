/*
 * Checks which questions the three pickup caches treat as the same. Each case writes an answer
 * under one question and reads under another: true means found, false means not found, and
 * 'refused' means the write was turned down. The results are compared as one list, so a new case
 * needs its expected value at the same position.
 */
import { readSupplyOzonCitySuggestions, writeSupplyOzonCitySuggestions } from './supplyOzonCitySuggestions';
import { readSupplyOzonPickupPage, writeSupplyOzonPickupPage } from './supplyOzonPickupPages';
import { readSupplyPickupPage, writeSupplyPickupPage } from './supplyPickupPages';

/**
 * The first ozon case moves this point slightly: 55.75441 and 55.75449 both round to 55.754, and
 * 37.62049 and 37.61951 to 37.620.
 */
const MOSCOW = { latitude: 55.75441, longitude: 37.62049 };

const fivepost = [readSupplyPickupPage, writeSupplyPickupPage] as const;
const ozon = [readSupplyOzonPickupPage, writeSupplyOzonPickupPage] as const;
const cities = [readSupplyOzonCitySuggestions, writeSupplyOzonCitySuggestions] as const;

/** What is found under the second question once the first one's answer is written. */
async function answerTo<Question>(
  [read, write]: readonly [
    (question: Question) => Promise<{ payload: object } | null>,
    (question: Question, payload: object) => Promise<boolean>,
  ],
  asked: Question,
  askedNext: Question,
) {
  // A refused write ends the case without a read, so it cannot be mistaken for an answer that was
  // not found.
  const isWritten = await write(asked, { ok: true });
  return isWritten ? Boolean(await read(askedNext)) : 'refused';
}

test('one question in two spellings has one answer, another question has none, and a senseless one is refused', async () => {
  // The cases run one after another on the same caches, so one that expects false must ask a
  // second question that no earlier case has written. Among the equal pairs are offset 50.9 with
  // 50, limit 500 with 100, and radius 24.5 with 25 or 3 with 5, whereas 30 and 31 stay apart.
  expect([
    await answerTo(fivepost, { city: 'Москва ' }, { city: 'москва', query: ' ', offset: NaN, limit: 50 }),
    await answerTo(
      fivepost,
      { city: 'Тверь', offset: 50.9, limit: 500 },
      { city: 'тверь', offset: 50, limit: 100 },
    ),
    await answerTo(fivepost, { city: 'Тула', viewport: 'север' }, { city: 'Тула', viewport: 'юг' }),
    await answerTo(fivepost, { city: ' ', query: 'Ленина' }, { city: '' }),
    await answerTo(ozon, MOSCOW, { latitude: 55.75449, longitude: 37.61951, radiusKm: 50, limit: 100 }),
    await answerTo(ozon, { ...MOSCOW, radiusKm: 24.5 }, { ...MOSCOW, radiusKm: 25 }),
    await answerTo(ozon, { ...MOSCOW, radiusKm: 3 }, { ...MOSCOW, radiusKm: 5 }),
    await answerTo(ozon, { ...MOSCOW, radiusKm: 30 }, { ...MOSCOW, radiusKm: 31 }),
    await answerTo(ozon, { latitude: 90.1, longitude: 0 }, MOSCOW),
    await answerTo(ozon, { latitude: 0, longitude: NaN }, MOSCOW),
    await answerTo(cities, { query: ' Санкт-Петербург ' }, { query: 'санкт-петербург', limit: 20 }),
    await answerTo(cities, { query: ' м ' }, { query: 'м' }),
  ]).toEqual([true, true, false, 'refused', true, true, true, false, 'refused', 'refused', true, 'refused']);
});
