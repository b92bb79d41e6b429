/*
 * Turns typed text into a catalogue search that starts once typing has paused, and gives back
 * foods with a status line. The answer is stored together with its query, so each render can tell
 * by comparison whether it still fits the text.
 */
import { useEffect, useState } from 'react';
import { after } from '@/lib/watchedStore';
import type { CatalogFood } from '../clients/createNutritionEditorClient';
import { coachingNutrition } from '../transport/coachingClients';

const TYPING_PAUSE_MS = 300;
const MIN_LENGTH = 2;

interface FoodAnswer {
  foods: CatalogFood[];
  status: string;
}

const NOTHING_ASKED: FoodAnswer = { foods: [], status: '' };
const SEARCHING: FoodAnswer = { foods: [], status: 'Ищем…' };
const FAILED: FoodAnswer = { foods: [], status: 'Поиск недоступен. Измените запрос, чтобы повторить.' };

const answerWith = (foods: CatalogFood[]): FoodAnswer => ({
  foods,
  status: foods.length > 0 ? '' : 'Ничего не найдено. Можно добавить свою еду.',
});

/** What the catalogue has for the text, asked when the typing pauses. */
export function useFoodSearch(text: string): FoodAnswer {
  const query = text.trim();
  const [answer, setAnswer] = useState<FoodAnswer & { query: string }>({ ...NOTHING_ASKED, query: '' });

  useEffect(() => {
    if (query.length < MIN_LENGTH) return;
    let isCurrent = true;
    const stopWaiting = after(TYPING_PAUSE_MS, async () => {
      const found = await coachingNutrition.search(query).then(answerWith, () => FAILED);
      // The cleanup clears the flag when the query changes, so a slow reply for "ri" can't
      // overwrite the answer for "rice".
      if (isCurrent) setAnswer({ ...found, query });
    });
    return () => {
      isCurrent = false;
      stopWaiting();
    };
  }, [query]);

  if (query.length < MIN_LENGTH) return NOTHING_ASKED;
  // An answer to another query counts as still searching, which keeps old foods from showing under
  // new text.
  return answer.query === query ? answer : SEARCHING;
}
