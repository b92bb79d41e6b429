import { createNewestRun } from '@/lib/newestRun';
import type { JsonRecord } from '@/lib/read';
import { searchFoodInventoryCatalog } from '@/lib/shopping/foodInventoryClient';
import { inventoryErrorText } from '../inventoryErrorText';

const MIN_SEARCH_LENGTH = 2;
const TYPING_PAUSE_MS = 250;
const MAX_RESULTS = 30;

export const NOTHING_FOUND = 'Подходящих продуктов не найдено.';

export type SearchOutcome = { results: JsonRecord[]; isSearching: boolean; errorText: string };

export const NO_SEARCH: SearchOutcome = { results: [], isSearching: false, errorText: '' };

/** Asks the catalogue when the typing pauses, and shows only the answer to the newest text. */
export function createCatalogSearch(show: (outcome: Partial<SearchOutcome>) => void) {
  const searches = createNewestRun();
  let timer: ReturnType<typeof setTimeout> | undefined;

  function cancel() {
    searches.cancel();
    clearTimeout(timer);
  }

  async function ask(text: string) {
    const run = searches.begin();
    show({ isSearching: true, errorText: '' });
    const outcome = await searchFoodInventoryCatalog(text, MAX_RESULTS).then(
      (results) => ({ results, errorText: results.length > 0 ? '' : NOTHING_FOUND }),
      (error) => ({ errorText: inventoryErrorText(error) }),
    );
    if (run.isCurrent()) show({ ...NO_SEARCH, ...outcome });
  }

  function search(text: string) {
    cancel();
    if (text.trim().length < MIN_SEARCH_LENGTH) show(NO_SEARCH);
    else timer = setTimeout(() => void ask(text), TYPING_PAUSE_MS);
  }

  return { search, cancel };
}
