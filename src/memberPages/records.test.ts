/*
 * Checks the functions behind the member pages with tables of inputs and results: a parcel's
 * group, its tracking page, the search, the quota figures, the flask's level and the refusal of
 * half a summary. Parcels go through readShipment first, so the cases also cover how a raw record
 * is read.
 */
import { flaskModel } from './benefits/flaskModel';
import { parseSummary } from './benefits/referralSummary';
import { formatMetrics } from './connectionFormats';
import { getTrackingUrl, readShipment } from './delivery/shipment';
import { getShipmentStatusGroup } from './delivery/shipmentStatus';
import { visibleShipments } from './delivery/visibleShipments';

const DAY = '2026-03-11T09:00:00Z';

// ' DONE ' passes only if the spaces are trimmed and the case is ignored. In the next two rows a
// date overrules the status, while paid_at does not overrule 'cancelled'.
test.each([
  [{ status: ' DONE ' }, 'completed'],
  [{ status: 'cancelled', delivered_at: DAY }, 'completed'],
  [{ status: 'paid', dispatched_at: DAY }, 'shipped'],
  [{ status: 'cancelled', paid_at: DAY }, 'other'],
  [{ status: 'assembling', paid_at: DAY }, 'paid'],
  [{ status: 'assembling' }, 'other'],
  [{ status: 'packing' }, 'paid'],
  [{ status: 'lost in space' }, 'other'],
])('what has happened to a parcel decides its group before its status: %j', (record, group) => {
  expect(getShipmentStatusGroup(readShipment(record))).toBe(group);
});

// 'fivepost' contains 'post' yet must not lead to pochta.ru. A carrier without a number has no
// page.
test.each([
  [{ tracking_url: 'https://own.example/1' }, 'https://own.example/1'],
  [{ carrier_code: 'cdek' }, ''],
  [{ carrier_code: 'CDEK', track_no: 'А 1' }, 'https://www.cdek.ru/ru/tracking?order_id=%D0%90%201'],
  [{ carrier: 'Почта России', track_no: '1' }, 'https://www.pochta.ru/tracking#1'],
  [{ carrier_code: 'fivepost', track_no: '1' }, ''],
  [{ carrier_code: 'boxberry', track_no: '1' }, 'https://boxberry.ru/tracking-page?id=1'],
  [{ provider: 'Озон', carrier_code: 'cdek', track_no: '1' }, 'https://www.ozon.ru/my/orderlist/'],
])('the page that follows %j', (record, url) => {
  expect(getTrackingUrl(readShipment(record))).toBe(url);
});

test('parcels are searched by their raw fields, limited to a period and ordered by date', () => {
  const parcels = [
    { shipment_id: 'undated', item_title: 'Гейнер', tracking_no: '77' },
    { shipment_id: 'old', created_at: '2025-12-01T09:00:00Z', tracking_number: '77' },
    { shipment_id: 'new', created_at: '2025-12-01T09:00:00Z', delivered_at: DAY, comment: 'Гейнер 77' },
  ].map(readShipment);
  const find = (changed: object) =>
    visibleShipments(
      parcels,
      { status: 'all', period: 'all', order: 'newest', search: '', ...changed },
      Date.parse(DAY),
    ).map(({ id }) => id);
  expect(find({})).toEqual(['new', 'old', 'undated']);
  // 'undated' is missing: its 77 stands in tracking_no, and the search reads tracking_number. The
  // spaces around 77 do not count.
  expect(find({ order: 'oldest', search: ' 77 ' })).toEqual(['old', 'new']);
  // DAY is also the present here. 'old' was created 100 days before it and falls outside the 90;
  // 'new' was created on the same day but counts from its delivery; 'undated' has no date to fit.
  expect(find({ period: '90d' })).toEqual(['new']);
  expect(find({ search: 'гейнер' })).toEqual(['new', 'undated']);
});

// Kilograms depend on the figure before rounding: 999.6 stays in grams though it is printed as 1
// 000. Null counts as 0, and the unknown key servings is shown under its own name.
test.each([
  [{ protein_eq_g: 1500, kcal_eq: 12000 }, 'Белок-экв: 1,5 кг • Энергия: 12 000 ккал'],
  [{ carb_eq_g: '1234.5678', creatine_eq_g: 999.6 }, 'Углеводы-экв: 1,235 кг • Креатин-экв: 1 000 г'],
  [{ protein_eq_g: null, servings: 12 }, 'Белок-экв: 0 г • servings: 12 г'],
  [{}, '—'],
  [undefined, '—'],
])('the quota figures %j', (metrics, text) => {
  expect(formatMetrics(metrics).replaceAll('\u00a0', ' ')).toBe(text);
});

// The steps between levels share the flask equally, whatever their size: with 0, 100 and 500 the
// first step fills half, and 300 is halfway through the second, so 0.5 + 0.25 = 0.75. The levels
// may come unsorted, and a lone level gives 0.
test.each([
  [[0, 100, 500], 300, 0.75, 500],
  [[500, 0, 100], 500, 1, undefined],
  [[0, 100, 100], 100, 1, undefined],
  [[100, 200], 50, 0, 100],
  [[100], 900, 0, undefined],
  [[], 900, 0, undefined],
  [[0, 100], -50, 0, 100],
])('a flask with the levels %j holds %d kopecks', (thresholds, fresh_minor, fill, next) => {
  const tiers = thresholds.map((threshold_minor, level) => ({ level, benefit_bps: 0, threshold_minor }));
  const model = flaskModel({ tiers, fresh_minor });
  expect([model.fill, model.next?.threshold_minor]).toEqual([fill, next]);
});

// parseSummary has to throw, with a message of its own for each case, and not fill the gaps.
test.each([
  [[], 'Получен неполный ответ. Повторите запрос.'],
  [{ state: 'summary', rewards: { available_units: '5', history: [] } }, 'Данные бонусов пока недоступны.'],
  [{ state: 'summary', member_activity: { benefit_bps: 0, tiers: [] } }, 'Данные льготы пока недоступны.'],
])('half a summary is refused: %j', (answer, message) => {
  expect(() => parseSummary(answer)).toThrow(message);
});
