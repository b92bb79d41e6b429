/*
 * Runs the Ozon picker without a screen, against a test service, with storage and position kept in
 * memory and time moved by hand. A test opens a picker with visit(), acts through its methods,
 * lets its pauses pass, and compares its state and the requests that the service got. Stored lists
 * outlive a visit, which some tests rely on, so member data is cleared before each test and open
 * visits are left after it.
 */
import { purgeAllLocalAccountData } from '@/lib/accountDeletion/purge';
import { MINUTE_MS } from '@/lib/clock';
import { clearMemberData } from '@/lib/session/memberData';
import { disk } from '@/platform/keyValueStore.memory';
import { whereabouts } from '@/platform/position.memory';
import { signIn } from '@testing/signIn';
import { startService, type TestService } from '@testing/startService';
import { pass, takeOverTime } from '@testing/sync/time';
import { ozonMapViewportAround } from '../maps/ozonMapProtocol';
import { createOzonPicker, type OzonPicker } from './createOzonPicker';

/**
 * These keys name a route both for counting its requests and for making it fail or wait.
 */
const BY_NAME = 'GET /supply/delivery/ozon/pickup-points';
const NEARBY = 'POST /supply/delivery/ozon/nearby-points';
const CITIES = 'GET /supply/delivery/ozon/pickup-cities';
const MOSCOW = { latitude: 55.75, longitude: 37.62 };
/**
 * Roughly 190 km from MOSCOW, beyond the 100 km within which the picker counts a point to a town.
 * Ростов-на-Дону is another town, near latitude 47.2.
 */
const ROSTOV = { latitude: 57.19, longitude: 39.41 };

let service: TestService;
const visits: (() => void)[] = [];

beforeEach(async () => {
  // Otherwise a list stored by an earlier test could be shown in place of the service's answer.
  await clearMemberData('erasure');
  takeOverTime();
  service = startService();
});
// Leaving stops a picker's watchers and requests; splice empties the record, so no visit is left
// twice.
afterEach(() => visits.splice(0).forEach((leave) => leave()));

/**
 * Earlier visits stay open, so a test can have several pickers that share nothing but the stored
 * data.
 */
function visit() {
  const picker = createOzonPicker();
  visits.push(picker.open());
  return picker;
}

/**
 * The usual wait outlasts the 250 ms before suggestions are fetched and the 350 ms before a town
 * typed in full is chosen.
 */
async function type(picker: OzonPicker, text: string, waitMs = 1500) {
  picker.setCityText(text);
  await pass(waitMs);
}

/**
 * An area is searched 500 ms after the last move: 600 ms is just enough to send its request, 100
 * ms leaves it waiting.
 */
async function moveMap(picker: OzonPicker, centre: typeof MOSCOW, waitMs = 1500) {
  picker.onViewportChanged(ozonMapViewportAround(centre, 10));
  await pass(waitMs);
}

const pointsIn = (picker: OzonPicker) => picker.get().list.points;
const regionsIn = (picker: OzonPicker) => [...new Set(pointsIn(picker).map(({ region }) => region))];
const citiesIn = (picker: OzonPicker) => [...new Set(pointsIn(picker).map(({ city }) => city))];

test('of two towns of one name the member picks one, and has only its points from then on', async () => {
  const picker = visit();
  // Sooner than anybody could have suggested a town.
  await type(picker, 'Пушкино', 0);
  picker.submitCityQuery();
  await pass(1500);
  expect(picker.get().cityError).toMatch(/Выберите нужный из подсказок/);
  // The second one, so that a picker that simply took the first would fail.
  const [, tapped] = picker.get().citySuggestions;
  if (!tapped) throw new Error('There should be two of them');

  picker.chooseSuggestion(tapped);
  // Submitting with a town chosen does nothing. Otherwise the search would go by the name and
  // bring the namesake's points back.
  picker.submitCityQuery();
  await pass(1500);
  picker.submitCityQuery();
  await pass(1500);
  expect(regionsIn(picker)).toEqual([tapped.region]);
  // The town was loaded by its coordinates. Only the street search below asks by name, and drops
  // the points that lie too far away.
  expect(service.requests(BY_NAME)).toEqual([]);

  picker.setStreetDraft('лесная');
  await pass(1500);
  expect([picker.get().list.street, regionsIn(picker)]).toEqual(['лесная', [tapped.region]]);
});

test('a street is found behind a whole page of a namesake’s points', async () => {
  const picker = visit();
  await type(picker, 'Ростов');
  const pageWith = (map_point_id: string, place: typeof MOSCOW, has_more: boolean) => ({
    status: 200,
    body: { ok: true, items: [{ map_point_id, lat: place.latitude, lng: place.longitude }], has_more },
  });
  // The first page has only a point near Moscow and says that there is more, so the picker goes on
  // to the second by itself.
  service.fault(BY_NAME, pageWith('far', MOSCOW, true));
  service.fault(BY_NAME, pageWith('own', ROSTOV, false));
  picker.setStreetDraft('Лесная');
  await pass(1500);
  expect(pointsIn(picker).map(({ map_point_id }) => map_point_id)).toEqual(['own']);
  // The offset is that of the page that was found, 0 + 50, not of the one first asked for.
  expect(picker.get().list.page).toEqual({ offset: 50, hasMore: false });
});

test('a town that is typed in full is chosen by itself, and the member can type on', async () => {
  const picker = visit();
  await type(picker, 'Ростов ');
  // The space stays: an exact match is chosen without rewriting the field.
  expect([picker.get().cityText, citiesIn(picker)]).toEqual(['Ростов ', ['Ростов']]);
  await type(picker, 'Ростов-на-Дону');
  expect(citiesIn(picker)).toEqual(['Ростов-на-Дону']);
  // More than one page of 50 shows that the town was loaded by its place, where up to 100 points
  // come at once.
  expect(pointsIn(picker).length).toBeGreaterThan(50);
});

test('a town that nobody can suggest is searched by its name, page by page', async () => {
  // Enough failures to leave the town without suggestions, so that submitting falls back on the
  // typed name.
  service.fault(CITIES, { status: 500, times: 9 });
  const picker = visit();
  await type(picker, 'Ростов-на-Дону');
  picker.submitCityQuery();
  await pass(1500);
  expect([pointsIn(picker).length, picker.get().list.page]).toEqual([50, { offset: 0, hasMore: true }]);
  picker.showPage(50);
  await pass(1500);
  expect([pointsIn(picker).length, picker.get().list.page]).toEqual([10, { offset: 50, hasMore: false }]);
  // The town has no coordinates here, so the centre can only come from its points.
  expect(picker.get().initialCenter?.latitude).toBeCloseTo(47.2, 0);
});

test('a street is searched once, its pages stay, and wiping it brings the town back', async () => {
  const picker = visit();
  await type(picker, 'Москва');
  const inTown = pointsIn(picker);
  picker.setStreetDraft('Лес');
  // Shorter than the 450 ms pause before a street search, so «Лес» is never sent and the next
  // draft starts the pause anew.
  await pass(200);
  picker.setStreetDraft('ул.');
  await pass(3000);
  expect(service.requests(BY_NAME).map(({ query }) => query.query)).toEqual(['ул.']);
  expect(picker.get().list).toMatchObject({ street: 'ул.', page: { offset: 0, hasMore: true } });

  picker.showPage(50);
  await pass(3000);
  expect(picker.get().list.page?.offset).toBe(50);

  picker.setStreetDraft('нет такой');
  await pass(1500);
  expect(picker.get().streetNotice).toMatch(/^По этому адресу/);
  // A street without points changes the notice but not the list, which stays on its second page.
  expect(picker.get().list.page?.offset).toBe(50);
  picker.setStreetDraft('');
  // Compared without letting time pass: the town's list was kept and comes back at once, without a
  // request.
  expect(pointsIn(picker)).toEqual(inTown);
});

test('only the last area of the map counts, and ends the street without bringing the town back', async () => {
  const picker = visit();
  await type(picker, 'Москва');
  picker.setStreetDraft('Лесная');
  await pass(1500);
  const { fitRevision, initialCenter } = picker.get();

  const slow = service.hold(NEARBY);
  await moveMap(picker, { latitude: 56.01, longitude: 37.85 }, 600);
  // The first area's request must have reached the service before the map moves on, or there would
  // be no late answer to ignore.
  await slow.arrived;
  await moveMap(picker, ROSTOV);
  slow.release();
  await pass(1500);
  expect(citiesIn(picker)).toEqual(['Ростов']);
  // The revision and centre are unchanged, so the map isn't framed again under the member's hands.
  expect(picker.get()).toMatchObject({ streetDraft: '', fitRevision, initialCenter });

  // Taken from the end, so that its move to the front can be seen.
  const last = pointsIn(picker).at(-1)!;
  picker.showPoint(last);
  expect([picker.get().selectedPoint, pointsIn(picker)[0]]).toEqual([last, last]);
});

test('a failed area keeps the points there are, and is searched again on demand', async () => {
  const picker = visit();
  await moveMap(picker, MOSCOW);
  const before = pointsIn(picker);
  service.fault(NEARBY, { lose: 'request' });
  await moveMap(picker, ROSTOV);
  expect([picker.get().errorText, pointsIn(picker)]).toEqual([expect.stringMatching(/^Нет связи/), before]);
  // The failed area is the newest search, and so the one that is repeated.
  picker.repeat();
  await pass(1500);
  expect([picker.get().errorText, citiesIn(picker)]).toEqual(['', ['Ростов']]);
});

test('a stored list is shown at once, young without a request, old until the new one is here', async () => {
  await moveMap(visit(), MOSCOW);
  const young = visit();
  await moveMap(young, MOSCOW);
  // Still one request, the first visit's: the young list came from storage.
  expect([pointsIn(young).length, service.requests(NEARBY).length]).toEqual([100, 1]);

  // Old enough to be renewed, but not too old to be shown meanwhile.
  jest.advanceTimersByTime(20 * MINUTE_MS);
  const slow = service.hold(NEARBY, 'request');
  const old = visit();
  await moveMap(old, MOSCOW);
  expect([pointsIn(old).length, old.get().cacheNotice]).toEqual([100, expect.stringMatching(/^Показан/)]);
  slow.lose();
  await pass(1500);
  expect([pointsIn(old).length, old.get().cacheNotice]).toEqual([100, expect.stringMatching(/^Нет сети/)]);
});

test('without the right to know the position the list is empty, and a repeat asks again', async () => {
  const picker = visit();
  // The area is still waiting for its pause when the mode changes. It is searched all the same,
  // hence the 100 points below.
  await moveMap(picker, MOSCOW, 100);
  picker.setMode('nearby');
  await pass(1500);
  expect(pointsIn(picker)).toHaveLength(100);
  whereabouts.allowed = false;
  picker.findRoundMember();
  await pass(1500);
  // Unlike a failed map area, a failed search round the member doesn't keep the earlier points.
  expect([pointsIn(picker), picker.get().errorText]).toEqual([
    [],
    expect.stringMatching(/^Разрешите доступ/),
  ]);
  whereabouts.allowed = true;
  picker.repeat();
  await pass(1500);
  expect([pointsIn(picker).length, picker.get().errorText]).toEqual([100, '']);
});

test('back from the points round the member, list and map show the chosen town again', async () => {
  const picker = visit();
  await type(picker, 'Ростов');
  const inTown = picker.get();
  picker.setMode('nearby');
  Object.assign(whereabouts, MOSCOW, { allowed: true });
  picker.findRoundMember();
  await pass(1500);
  expect(citiesIn(picker)).not.toContain('Ростов');
  // Going back chooses the town anew, since list and map have moved to Moscow meanwhile.
  picker.setMode('city');
  await pass(1500);
  expect([citiesIn(picker), picker.get().initialCenter]).toEqual([['Ростов'], inTown.initialCenter]);
});

test('once the account is gone, nothing on the phone tells where the member was', async () => {
  await signIn(service);
  const picker = visit();
  Object.assign(whereabouts, ROSTOV);
  picker.findRoundMember();
  await pass(1500);
  const stored = () => [...disk.entries.values()].join();
  // Proves that the position was stored in the first place, without which the last check would
  // mean nothing.
  expect(stored()).toContain('57.19');

  await purgeAllLocalAccountData();
  // A new search after the purge shows that storing still works, so 57.19 isn't missing merely
  // because nothing is written any more.
  await moveMap(visit(), MOSCOW);
  expect(stored()).toContain('55.75');
  expect(stored()).not.toContain('57.19');
});
