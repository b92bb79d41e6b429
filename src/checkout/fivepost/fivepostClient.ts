/*
 * Asks the service for one page of 5Post points and for the city names that match a typed text.
 * Both calls take the caller's signal, so that a newer question can end an older one. A page is
 * checked before it is read, whereas city rows are merely tidied, and those without a name are
 * left out.
 */
import type { Answer } from '@/lib/api/readAnswer';
import { requestJson } from '@/lib/api/requestJson';
import { firstText, isFigure, readRecords } from '@/lib/read';
import type { FivepostMapViewport } from '../maps/fivepostMapProtocol';
import { type FivepostPickupPage, isFivepostPickupPage, readFivepostPickupPage } from './fivepostPickupPage';

/**
 * Also part of the identity under which pages are kept, so a page is found again only under the
 * same limit.
 */
export const PAGE_LIMIT = 50;
const CITY_LIMIT = 20;

export interface FivepostQuestion {
  /** Empty for a search in the viewport. */
  city: string;
  /** Part of a street, a code or a name. */
  query: string;
  viewport: FivepostMapViewport | null;
  offset: number;
}

/**
 * A good status here means that the body was not a page.
 */
const statusOr =
  (malformed: string) =>
  ({ ok, status }: Answer) =>
    ok ? malformed : `HTTP ${status}`;

export async function fetchFivepostPage(
  { city, query, viewport, offset }: FivepostQuestion,
  signal: AbortSignal,
): Promise<FivepostPickupPage> {
  const answer = await requestJson('/supply/delivery/fivepost/pickup-points', {
    signal,
    query: {
      limit: PAGE_LIMIT,
      offset,
      city: city || undefined,
      query: query || undefined,
      ...viewport,
    },
    accept: isFivepostPickupPage,
    refusal: statusOr('Некорректный ответ списка ПВЗ'),
  });
  return readFivepostPickupPage(answer);
}

export interface FivepostCitySuggestion {
  /** As the filter takes it. */
  city: string;
  title: string;
  count: number | null;
}

export async function fetchFivepostCities(
  query: string,
  signal: AbortSignal,
): Promise<FivepostCitySuggestion[]> {
  const { items } = await requestJson('/supply/delivery/fivepost/cities', {
    signal,
    query: { query, limit: CITY_LIMIT },
  });
  // City and title stand in for each other when one is missing.
  return readRecords(items)
    .map(({ city, title, count }) => ({
      city: firstText(city, title),
      title: firstText(title, city),
      count: isFigure(count) ? count : null,
    }))
    .filter((suggestion) => suggestion.city);
}
