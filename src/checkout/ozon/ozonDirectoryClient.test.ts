import { messageOf } from '@/lib/failureText';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { parseOzonCitySuggestionsResponse } from './ozonCitySuggestion';
import { searchPublicOzonPickupCity, searchPublicOzonPickupNearby } from './ozonDirectoryClient';
import { areaKeyOf, ozonViewportSearch } from './ozonViewportSearch';
import { resolveOzonCityCandidate } from './resolveOzonCityCandidate';

const DIRECTORY = 'GET /supply/delivery/ozon';

let service: TestService;
beforeEach(() => void (service = startService()));

const town = (city: string, fields = {}) => ({
  ...{ city, provider_code: 'OZON', latitude: 56, longitude: 37.8 },
  ...fields,
});

test('one bad town is left out, one bad point voids the whole list', async () => {
  const answer = { ok: true, provider_code: 'ozon', source: 'postgres_cache', query: 'пу' };
  const items = [town('Пушкино'), town('Север', { latitude: 95 }), town(' '), null, town('Пущино')];
  const { items: towns } = parseOzonCitySuggestionsResponse({ ...answer, items }) ?? {};
  expect(towns?.map(({ name }) => name)).toEqual(['Пушкино', 'Пущино']);
  expect(parseOzonCitySuggestionsResponse({ ...answer, source: 'live', items })).toBeNull();

  service.tamper<{ items: object[] }>(DIRECTORY, ({ items: points }) => {
    points[3] = { ...points[3], map_point_id: ' ' };
  });
  const search = searchPublicOzonPickupCity({ city: 'Москва' });
  await expect(search).rejects.toThrow('Сервис Ozon вернул некорректный список ПВЗ');
});

test('a member is as unknown to the directory as a guest, and no question is out of its bounds', async () => {
  await signIn(service);
  await searchPublicOzonPickupCity({ city: ' Москва ', limit: 250, offset: -20 });
  await searchPublicOzonPickupNearby({ latitude: 55.75, longitude: 37.62, radiusKm: 3, limit: 7.9 });
  const [byName, nearby] = service.requests().slice(-2);
  expect(byName?.query).toEqual({ city: 'Москва', query: '', limit: '100', offset: '0' });
  expect(nearby?.body).toEqual({ lat: 55.75, lng: 37.62, radius_km: 5, limit: 7 });
  expect([byName, nearby].map((request) => request?.headers.authorization)).toEqual([undefined, undefined]);
});

test.each([
  [500, { detail: 'Каталог обновляется' }, 'Каталог обновляется'],
  [500, { detail: 'pg_down' }, 'Не удалось загрузить ПВЗ Ozon'],
])('a refusal %i with %j says "%s"', async (status, body, text) => {
  service.fault(DIRECTORY, { status, body, times: 3 });
  expect(await searchPublicOzonPickupCity({ city: 'Москва' }).catch(messageOf)).toBe(text);
});

test.each([
  ['Пушкино', 'пушкино', ['Пушкино', 'Пушкино'], 'multiple'],
  [' ПУШКИНО', 'пушкино', ['Пушкино', 'Пушкинские Горы'], 'selected'],
  ['Пушк', 'пушк', ['Пушкинские Горы'], 'selected'],
  ['Пушкино', 'пушк', ['Пушкино'], 'pending'],
  ['Пушкино', 'пушкино', [], 'not_found'],
  ['П', 'п', ['Пушкино'], 'invalid'],
])('%s, with suggestions for "%s" that are %j, is %s', (typed, query, names, reason) => {
  const towns = names.map((name) => ({ id: name, name, region: '', latitude: 56, longitude: 37.8 }));
  expect(resolveOzonCityCandidate(towns, typed, query)).toMatchObject({ reason });
});

test('what the map shows becomes a circle that holds it', () => {
  const shown = { left_bottom: { lat: 55.7, long: 37.5 }, right_top: { lat: 55.8, long: 37.7 } };
  expect(areaKeyOf(ozonViewportSearch(shown))).toBe('55.7500|37.6000|10.0');
});
