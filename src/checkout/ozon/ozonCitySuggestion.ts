import { isFigure, isRecord, type JsonRecord, readList, readText } from '@/lib/read';
import { normalizeOzonCityQuery } from './normalizeOzonCityQuery';
import { isPlace } from './place';

export interface OzonCitySuggestion {
  /** Towns of one name differ in their region. */
  id: string;
  name: string;
  region: string;
  latitude: number;
  longitude: number;
}

export interface OzonCitySuggestionList {
  /** What was asked. */
  query: string;
  items: OzonCitySuggestion[];
}

const isOzons = ({ provider_code }: JsonRecord) => /^ozon$/i.test(readText(provider_code));

const degrees = (value: unknown) => (isFigure(value) ? value : NaN);

function readSuggestion(value: unknown): OzonCitySuggestion[] {
  if (!isRecord(value) || !isOzons(value)) return [];
  const name = readText(value.city);
  const region = readText(value.region);
  const place = { latitude: degrees(value.latitude), longitude: degrees(value.longitude) };
  if (!name || !isPlace(place)) return [];
  const id = [name, region].map(normalizeOzonCityQuery).join('|');
  return [{ id, name, region, ...place }];
}

/** A bad town is left out, a bad answer is none. */
export function parseOzonCitySuggestionsResponse(answer: unknown): OzonCitySuggestionList | null {
  const isAnswer =
    isRecord(answer) &&
    answer.ok === true &&
    answer.source === 'postgres_cache' &&
    isOzons(answer) &&
    Array.isArray(answer.items);
  return isAnswer
    ? { query: readText(answer.query), items: readList(answer.items).flatMap(readSuggestion) }
    : null;
}
