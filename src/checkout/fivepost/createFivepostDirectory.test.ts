/*
 * Runs the directory against a test service, with time moved on by hand, so that pauses, late
 * answers and faults fall exactly where a test wants them. Each test opens a directory through
 * visit, types, moves the map or turns pages with the directory's own methods, and then reads its
 * state and the requests the service has counted. The service is new for every test, and every
 * opened directory is closed afterwards.
 */
import { MINUTE_MS } from '@/lib/clock';
import { clearMemberData } from '@/lib/session/memberData';
import { whereabouts } from '@/platform/position.memory';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import { createFivepostDirectory, type FivepostDirectory } from './createFivepostDirectory';

const PAGES = 'GET /supply/delivery/fivepost/pickup-points';
/**
 * A box of 0.05 degrees to each side of the point: PUSHKINO runs from 55.9604 to 56.0604 north.
 */
const areaAround = (latitude: number, longitude: number) => ({
  ...{ north: latitude + 0.05, east: longitude + 0.05 },
  ...{ south: latitude - 0.05, west: longitude - 0.05 },
});
const PUSHKINO = areaAround(56.0104, 37.8471);
const ROSTOV = areaAround(57.1914, 39.4139);

let service: TestService;
/**
 * What open() gave back for each directory, to be called when the test ends.
 */
const visits: (() => void)[] = [];

beforeEach(async () => {
  // A page kept by an earlier test would spare a request that these tests count.
  await clearMemberData('erasure');
  takeOverTime();
  service = startService();
});
// splice(0) empties the list as it hands it over, so no directory is closed twice. Closing clears
// the timers and cancels the runs that could reach into the next test.
afterEach(() => visits.splice(0).forEach((leave) => leave()));

async function visit(city = '') {
  const directory = createFivepostDirectory(city);
  visits.push(directory.open());
  await pass();
  return directory;
}

/**
 * The 250 ms are the pause after which suggestions are fetched; the second pass lets their answer
 * come in.
 */
async function typeCity(directory: FivepostDirectory, text: string) {
  directory.setCityDraft(text);
  await pass(250);
  await pass();
}

const citiesIn = (directory: FivepostDirectory) => [
  ...new Set(directory.get().items.map((point) => point.city)),
];
const lastQuestion = () => service.requests(PAGES).at(-1)?.query;

test('a city is searched only when asked for, a street as soon as the typing pauses', async () => {
  const directory = await visit('Примерск');
  expect(directory.get()).toMatchObject({ loading: false, mapFitToken: 1 });

  // The draft no longer equals the applied city, so it counts as unvalidated and applyFilters
  // refuses before it touches the list.
  await typeCity(directory, 'Пушк');
  expect(directory.applyFilters()).toBe(false);
  expect(directory.get().filterMessage).toMatch('Выберите город из подсказок');
  const [suggestion] = directory.get().citySuggestions;
  directory.chooseCity(suggestion!);
  directory.setStreetDraft('');
  await pass(5000);
  expect(citiesIn(directory)).toEqual(['Примерск']);

  // Each keystroke starts the 450 ms anew. After 400 + 400 ms only 400 have gone by since the last
  // one, so nothing is asked yet; the next 100 bring it to 500 and the search goes out once.
  directory.setStreetDraft('Садо');
  await pass(400);
  directory.setStreetDraft('Садовая');
  await pass(400);
  expect(service.requests(PAGES)).toHaveLength(1);
  await pass(100);
  expect(service.requests(PAGES)).toHaveLength(2);
  expect(lastQuestion()).toMatchObject({ city: suggestion!.city, query: 'Садовая' });
  expect(citiesIn(directory)).toEqual(['Пушкино']);
  // The first list raised the token from 0 to 1, and the new search made another framing due.
  expect(directory.get().mapFitToken).toBe(2);
});

test('the last move of the map counts, whatever was on its way, and the typed filter stays', async () => {
  const directory = await visit('Примерск');
  // The area at which the map opens is ignored while a city is applied, or it would replace the
  // city's points at once.
  directory.onViewportChange(PUSHKINO, 'initial');
  await pass(1000);
  expect(service.requests(PAGES)).toHaveLength(1);

  // The answer is held back, so that the map can move again while the request is under way.
  const late = service.hold(PAGES);
  directory.onViewportChange(PUSHKINO);
  await pass(450);
  await late.arrived;
  expect(directory.get()).toMatchObject({ loading: true, items: { length: 7 } });
  // A gesture cancels the running search at once, not after the pause, so the answer released next
  // finds its signal aborted and is dropped.
  directory.onViewportChange(ROSTOV);
  late.release();
  await pass(450);
  expect(citiesIn(directory)).toEqual(['Ростов']);
  // A search of the area leaves the applied city alone, and a gesture calls off the framing: the
  // map must not jump away from where the member has put it.
  expect(directory.get()).toMatchObject({ cityDraft: 'Примерск', appliedCity: 'Примерск', mapFitToken: 1 });

  // There and back again within the pause: the map shows the old area, and so does the list.
  directory.onViewportChange(PUSHKINO);
  // This area equals the last one searched, yet it can't be skipped: the timer for the other is
  // still running and has to be replaced.
  directory.onViewportChange(ROSTOV);
  await pass(450);
  expect(citiesIn(directory)).toEqual(['Ростов']);
  expect(directory.get().loading).toBe(false);
});

test('a kept page is shown at once, asked for again only when it is old, and outlives a lost connection', async () => {
  await visit('Примерск');
  const again = await visit('Примерск');
  expect(again.get()).toMatchObject({ loading: false, items: { length: 7 } });
  expect(service.requests(PAGES)).toHaveLength(1);

  // By now the kept page is old enough to be asked for again, though it is still shown first. Both
  // the request and its repeat are lost, which with the first visit's request makes three
  // attempts. No error appears, because there is a page to show.
  await pass(16 * MINUTE_MS);
  service.fault(PAGES, { lose: 'request', times: 2 });
  const offline = await visit('Примерск');
  await pass(1000);
  expect(service.attempts(PAGES)).toHaveLength(3);
  expect(offline.get()).toMatchObject({ loading: false, error: null, items: { length: 7 } });
});

// In order: a refusal by status, an answer that is not a page in spite of its status, and a
// connection lost on the repeat as well.
test.each([
  [{ status: 500 }, 'HTTP 500'],
  [{ status: 200, body: { ok: false } }, 'Некорректный ответ списка ПВЗ'],
  [{ lose: 'request', times: 2 }, 'Нет связи с сервером. Проверь подключение к интернету.'],
] as const)(
  'a search that fails with %j says so, keeps the points and can be repeated',
  async (fault, text) => {
    const directory = await visit('Примерск');
    service.fault(PAGES, fault);
    directory.onViewportChange(ROSTOV);
    await pass(1000);
    expect(directory.get()).toMatchObject({ loading: false, error: text });
    expect(citiesIn(directory)).toEqual(['Примерск']);

    // Repeats the question that failed, Rostov's area, and not the one whose points are still
    // listed.
    directory.retry();
    await pass();
    expect(directory.get().error).toBeNull();
    expect(citiesIn(directory)).toEqual(['Ростов']);
  },
);

test('the selected point stays while the member turns the pages, and a new search lets it go', async () => {
  const directory = await visit('Москва');
  const [point] = directory.get().items;
  directory.setStreetDraft('Садовая');
  directory.setSelectedPointId(point!.pickup_point_id);
  await pass();
  expect(directory.get()).toMatchObject({ appliedStreet: '', selectedPoint: point });
  directory.setStreetDraft('');
  directory.setSelectedPointId(point!.pickup_point_id);
  // The point is not on this page, so the selection survives only because the directory keeps the
  // point itself beside its id. Turning a page never frames the map, hence the token stays at 1.
  directory.loadPage(100);
  await pass();
  expect(directory.get()).toMatchObject({ pageOffset: 100, hasMore: false, selectedPoint: point });
  expect(directory.get().mapFitToken).toBe(1);

  directory.applyFilters();
  await pass();
  expect(directory.get()).toMatchObject({ pageOffset: 0, selectedPoint: null, mapFitToken: 2 });
});

test('the points around the member need their consent and a place on Earth, and leave the filter alone', async () => {
  const directory = await visit('Москва');
  // The fields are merged into the device's place, so what one call sets holds for the next: the
  // permission given in the second call still stands in the third.
  const tellOf = async (place: object) => {
    Object.assign(whereabouts, place);
    void directory.loadNearby();
    await pass();
    return directory.get().filterMessage;
  };
  // 0.09 degrees are added on each side, so 89.95 becomes 90.04, beyond the pole, and the area is
  // refused.
  expect([await tellOf({ allowed: false }), await tellOf({ allowed: true, latitude: 89.95 })]).toEqual([
    'Разрешите геолокацию, чтобы показать ближайшие ПВЗ 5Post.',
    'Получены некорректные координаты устройства.',
  ]);
  expect(citiesIn(directory)).toEqual(['Москва']);

  expect(await tellOf({ latitude: 57.1914, longitude: 39.4139 })).toBeNull();
  expect(citiesIn(directory)).toEqual(['Ростов']);
  expect(directory.get()).toMatchObject({ locating: false, appliedCity: 'Москва', cityDraft: 'Москва' });

  // Applying the filter cancels the search for the position, so a place found late can't replace
  // the city's points.
  void directory.loadNearby();
  directory.applyFilters();
  await pass();
  expect(citiesIn(directory)).toEqual(['Москва']);
});
