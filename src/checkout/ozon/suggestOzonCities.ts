import { errorFields, log } from '@/lib/log';
import {
  readSupplyOzonCitySuggestions,
  supplyOzonCitySuggestionAction,
  writeSupplyOzonCitySuggestions,
} from '../caches/supplyOzonCitySuggestions';
import type { OzonCitySuggestion } from './ozonCitySuggestion';
import { fetchOzonCities, readSuggestionsFor } from './ozonDirectoryClient';

const LIMIT = 20;

/**
 * Shows the towns that a normalised text may mean: the stored ones at once, then the service's. Shows nothing when
 * neither can be had, and never fails.
 */
export async function suggestOzonCities(
  query: string,
  signal: AbortSignal,
  show: (cities: OzonCitySuggestion[]) => void,
): Promise<void> {
  const question = { query, limit: LIMIT };
  const entry = await readSupplyOzonCitySuggestions(question);
  const stored = readSuggestionsFor(query, entry?.payload);
  if (signal.aborted) return;
  if (stored) show(stored.items);
  if (stored && supplyOzonCitySuggestionAction(entry) === 'render_cached') return;
  try {
    const answer = await fetchOzonCities(query, LIMIT, signal);
    if (signal.aborted) return;
    void writeSupplyOzonCitySuggestions(question, answer);
    show(readSuggestionsFor(query, answer)?.items ?? []);
  } catch (error) {
    if (!signal.aborted) log.warn('No towns could be suggested', errorFields(error));
  }
}
