/** The carrier's public directory. It holds nothing of any member, so no token goes there. */
import { type JsonRequest, requestJson } from '@/lib/api/requestJson';
import { clamp } from '@/lib/numbers';
import type { JsonRecord } from '@/lib/read';
import { supplyRefusal } from '@/supply/supplyRefusal';
import { wholeWithin } from '../caches/wholeWithin';
import { type OzonCitySuggestionList, parseOzonCitySuggestionsResponse } from './ozonCitySuggestion';
import { normalizeOzonCityQuery } from './normalizeOzonCityQuery';
import { type OzonPickupPoint, readOzonPickupPoints } from './ozonPickupPoint';
import { isPlace, type Place } from './place';

const refused = supplyRefusal('Не удалось загрузить ПВЗ Ozon');

export interface OzonPickupPage {
  items: OzonPickupPoint[];
  hasMore: boolean;
}

async function requestPage(path: string, request: JsonRequest): Promise<OzonPickupPage> {
  const answer = await requestJson(`/supply/delivery/ozon/${path}`, {
    ...request,
    headers: {},
    accept: readOzonPickupPoints,
    refusal: (refusal) => (refusal.ok ? 'Сервис Ozon вернул некорректный список ПВЗ' : refused(refusal)),
  });
  return { items: readOzonPickupPoints(answer) ?? [], hasMore: answer.has_more === true };
}

export async function searchPublicOzonPickupCity(
  { city, query = '', limit, offset }: { city: string; query?: string; limit?: number; offset?: number },
  signal?: AbortSignal,
): Promise<OzonPickupPage> {
  if (!city.trim()) throw new Error('Укажите город');
  return requestPage('pickup-points', {
    signal,
    query: {
      city: city.trim(),
      query: query.trim(),
      limit: wholeWithin(limit, [1, 100], 50),
      offset: wholeWithin(offset, [0, Infinity], 0),
    },
  });
}

export async function searchPublicOzonPickupNearby(
  { latitude, longitude, radiusKm, limit }: Place & { radiusKm?: number; limit?: number },
  signal?: AbortSignal,
): Promise<OzonPickupPage> {
  if (!isPlace({ latitude, longitude })) throw new Error('Некорректная область карты Ozon');
  return requestPage('nearby-points', {
    signal,
    body: {
      ...{ lat: latitude, lng: longitude },
      radius_km: clamp(radiusKm || 25, 5, 100),
      limit: wholeWithin(limit, [1, 100], 50),
    },
  });
}

/** Null when the answer is none, or one to another question. */
export function readSuggestionsFor(query: string, answer: unknown): OzonCitySuggestionList | null {
  const list = parseOzonCitySuggestionsResponse(answer);
  return list && normalizeOzonCityQuery(list.query) === query ? list : null;
}

/** Gives the answer as it came, for the cache. The query is a normalised one. */
export const fetchOzonCities = (query: string, limit: number, signal?: AbortSignal): Promise<JsonRecord> =>
  requestJson('/supply/delivery/ozon/pickup-cities', {
    signal,
    headers: {},
    query: { query, limit },
    accept: (answer) => readSuggestionsFor(query, answer),
  });
