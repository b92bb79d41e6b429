import { startService, type TestService } from '@testing/startService';

let service: TestService;
beforeEach(() => {
  service = startService();
});

const get = async (path: `/${string}`) => (await service.call(null, `GET /supply/delivery${path}`)).body;
const asked = (question: Record<string, string | number>) =>
  new URLSearchParams(Object.entries(question).map(([name, value]) => [name, String(value)])).toString();

test('of two towns with one name, only the points around the chosen one are near', async () => {
  const { items: towns } = await get(`/ozon/pickup-cities?${asked({ query: 'пушкино', limit: 20 })}`);
  expect(towns.map(({ city }: { city: string }) => city)).toEqual(['Пушкино', 'Пушкино']);
  for (const { latitude, longitude, region, pickup_points_count } of towns) {
    const near = await service.call(null, 'POST /supply/delivery/ozon/nearby-points', {
      ...{ lat: latitude, lng: longitude, radius_km: 5, limit: 100 },
    });
    const points: { region: string; distance_km: number }[] = near.body.items;
    expect(points).toHaveLength(pickup_points_count);
    expect(points.filter((point) => point.region !== region)).toEqual([]);
    const distances = points.map(({ distance_km }) => distance_km);
    expect(distances).toEqual([...distances].sort((a, b) => a - b));
  }
  const { items } = await get(`/fivepost/cities?${asked({ query: 'пушк', limit: 20 })}`);
  for (const { city, count } of items) {
    const page = await get(`/fivepost/pickup-points?${asked({ limit: 50, offset: 0, city })}`);
    expect(page.items).toHaveLength(count);
  }
});

test.each([
  ['ozon', 'map_point_id'],
  ['fivepost', 'pickup_point_id'],
])('the pages of %s hold each point of a large town once', async (carrier, id) => {
  const seen = new Set();
  let offset = 0;
  for (let hasMore = true; hasMore; offset += 50) {
    const page = await get(`/${carrier}/pickup-points?${asked({ city: 'Москва', limit: 50, offset })}`);
    for (const point of page.items) seen.add(point[id]);
    hasMore = page.has_more;
  }
  expect([offset, seen.size]).toEqual([150, 130]);
});

test('a street that no point has leaves the points of the place listed, and says so', async () => {
  const town = { limit: 50, offset: 0, city: 'Ростов-на-Дону' };
  const edges = { limit: 50, offset: 0, north: 55.92, east: 37.83, south: 55.9, west: 37.8 };
  const search = (place: object, query: string) =>
    get(`/fivepost/pickup-points?${asked({ ...place, query })}`);

  const found = await search(town, 'улица садовая');
  expect(found).toMatchObject({ filter_zero_results: false, fallback_mode: null });
  expect(found.items.length).toBeGreaterThan(0);
  expect(await search(town, 'Нет такой')).toMatchObject({
    ...{ filter_zero_results: true, fallback_mode: 'city', items: { length: 40 } },
  });
  expect(await search(edges, 'Нет такой')).toMatchObject({ fallback_mode: 'viewport' });
  expect((await search(edges, 'садов')).items).toMatchObject([{ provider_point_id: 'fp-1207' }, {}]);
});
