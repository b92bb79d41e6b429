import {
  isCurrentFivepostMapMessage,
  materiallyDifferentViewport,
  normalizeViewport,
  parseFivepostMapMessage,
} from './fivepostMapProtocol';
import {
  fivepostPickupReturnParams,
  resolveFivepostAppliedFilter,
  shouldAutoApplyFivepostStreet,
} from './fivepostPickerRules';

const viewport = { north: 56, east: 38, south: 55, west: 37 };

test('an area is a box on the earth, not larger than a search may be', () => {
  expect(normalizeViewport({ ...viewport, north: '75' })).toEqual({ ...viewport, north: 75 });
  for (const wrong of [{ north: 75.01 }, { north: 55 }, { west: -3 }, { east: 181 }, { south: 'x' }]) {
    expect(normalizeViewport({ ...viewport, ...wrong })).toBeNull();
  }
});

test('what the page says is read as untrusted', () => {
  const read = (message: object) => parseFivepostMapMessage(JSON.stringify({ generation: 2, ...message }));
  const moved = { type: 'viewport', source: 'gesture', viewport };
  expect(read({ type: 'ready', generation: 0, viewport })).toEqual({
    type: 'ready',
    generation: 0,
    viewport,
  });
  expect(read({ ...moved, generation: '3' })).toEqual({ ...moved, generation: 3 });
  expect(read({ type: 'select', pickupPointId: ' a ' })).toMatchObject({ pickupPointId: 'a' });
  expect(read({ type: 'map_error', reason: 7 })).toMatchObject({ reason: 'map_error' });
  for (const refused of [
    { ...moved, generation: 0 },
    { ...moved, generation: 2.5 },
    { ...moved, generation: 1_000_000_001 },
    { ...moved, source: 'fit' },
    { type: 'select', generation: 0, pickupPointId: 'a' },
    { type: 'select', pickupPointId: 'x'.repeat(257) },
    { type: 'map_error', reason: 'x'.repeat(161) },
    { type: 'other' },
  ]) {
    expect(read(refused)).toBeNull();
  }
});

test('a tap on points that have been replaced does not count, a late "ready" does', () => {
  expect(isCurrentFivepostMapMessage({ type: 'select', generation: 1, pickupPointId: 'a' }, 2)).toBe(false);
  expect(isCurrentFivepostMapMessage({ type: 'ready', generation: 1, viewport }, 2)).toBe(true);
});

test('a tremble of the map is no move', () => {
  const moved = (by: number) => ({ ...viewport, east: viewport.east + by });
  expect(materiallyDifferentViewport(viewport, moved(0.001))).toBe(false);
  expect(materiallyDifferentViewport(viewport, moved(0.002))).toBe(true);
  expect(materiallyDifferentViewport(null, viewport)).toBe(true);
});

test('a typed city is searched in place of the area, and without both nothing is', () => {
  expect(resolveFivepostAppliedFilter(' Ростов ', ' Садовая ', viewport)).toEqual({
    city: 'Ростов',
    street: 'Садовая',
    viewport: null,
    viewportOnly: false,
  });
  expect(resolveFivepostAppliedFilter(' ', 'Садовая', viewport)).toMatchObject({ city: '', viewport });
  expect(resolveFivepostAppliedFilter('', 'Садовая', null)).toBeNull();
});

test('a typed street is searched by itself once it is clear where', () => {
  const typed = {
    cityDraft: 'Ростов',
    cityDraftValidated: true,
    streetDraft: 'Садовая',
    appliedStreet: '',
    viewport: null,
  };
  expect(shouldAutoApplyFivepostStreet(typed)).toBe(true);
  expect(shouldAutoApplyFivepostStreet({ ...typed, appliedStreet: 'Садовая ' })).toBe(false);
  expect(shouldAutoApplyFivepostStreet({ ...typed, cityDraftValidated: false, viewport })).toBe(false);
  expect(shouldAutoApplyFivepostStreet({ ...typed, cityDraft: ' ' })).toBe(false);
  expect(shouldAutoApplyFivepostStreet({ ...typed, cityDraft: ' ', viewport })).toBe(true);
});

test("the item gets back one 5Post point, and the other carriers' as they were", () => {
  const ozon = { carrier_code: 'ozon', pickup_point_id: 'o' };
  const point = { pickup_point_id: ' p ', title: 'ПВЗ', carrier_code: 'fivepost' };
  const retained = JSON.stringify([ozon, { carrier_code: 'FivePost', pickup_point_id: 'old' }, 'x']);
  const params = fivepostPickupReturnParams(point, retained);
  expect(params).toMatchObject({ selectedPickupPointId: 'p', selectedPickupPointCity: '' });
  expect(JSON.parse(params.retainedPickupPointsJson)).toEqual([ozon, point]);
  expect(JSON.parse(fivepostPickupReturnParams(point, '{').retainedPickupPointsJson)).toEqual([point]);
});
