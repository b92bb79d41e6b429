import { mapResourceConfig } from './mapResourceConfig';
import {
  normalizeOzonMapCluster,
  normalizeOzonMapClusters,
  normalizeOzonMapViewport,
  OZON_MAPLIBRE_PROTOTYPE_CONFIG,
  ozonMapViewportAround,
  parseOzonMapWidgetMessage,
  validateOzonMapWidgetConfig,
} from './ozonMapProtocol';

const { initialCenter } = OZON_MAPLIBRE_PROTOTYPE_CONFIG;
const corner = (lat: number, long: number) => ({ lat, long });
const viewport = { left_bottom: corner(55, 37), right_top: corner(56, 38) };
const cluster = { coordinate: { lat: 55.75, lng: 37.62 }, map_point_ids: ['a'] };

test('what the page says is read as untrusted', () => {
  const read = (message: unknown) => parseOzonMapWidgetMessage(JSON.stringify(message));
  const moved = { type: 'viewport_changed', viewport };
  expect(read({ type: 'ready', more: 1 })).toEqual({ type: 'ready' });
  expect(read({ ...moved, zoom: '12' })).toEqual({ ...moved, zoom: 12 });
  expect(read({ type: 'point_requested', map_point_id: ' a \t b ' })).toEqual({
    type: 'point_requested',
    map_point_id: 'a b',
  });
  for (const refused of [
    { ...moved, zoom: 19.5 },
    { ...moved, zoom: 12, viewport: { ...viewport, right_top: corner(54, 38) } },
    { type: 'point_requested', map_point_id: 7 },
    { type: 'cluster_selected', map_point_ids: [' ', null] },
    { type: 'error' },
    { type: 'ready', padding: 'x'.repeat(32_768) },
    [{ type: 'ready' }],
    null,
  ]) {
    expect(read(refused)).toBeNull();
  }
  expect(parseOzonMapWidgetMessage('{')).toBeNull();
});

test('a marker stands for at least the points it names', () => {
  const countOf = (points_count: unknown, ids = ['a', 'b']) =>
    normalizeOzonMapCluster({ ...cluster, map_point_ids: ids, points_count })?.points_count;
  expect([3.9, 1, -4, undefined, 20_000].map((count) => countOf(count))).toEqual([3, 2, 2, 2, 10_000]);
});

test('a marker is drawn once, and only where its place is known', () => {
  const near = { ...cluster, coordinate: { lat: 55.750001, lng: 37.62 } };
  const unknown = [
    { ...cluster, coordinate: { lat: null, lng: 37 } },
    { ...cluster, map_point_ids: [] },
    null,
  ];
  const clusters = normalizeOzonMapClusters([cluster, { ...cluster }, ...unknown, near]);
  expect(clusters.map(({ latitude }) => latitude)).toEqual([55.75, 55.750001]);
  expect(normalizeOzonMapClusters(clusters)).toEqual(clusters);

  const many = Array.from({ length: 2500 }, (_, at) => ({ ...cluster, map_point_ids: [`${at}`] }));
  expect(normalizeOzonMapClusters(many)).toHaveLength(2000);
});

test('an area has its corners in order', () => {
  const point = { left_bottom: corner(1, 1), right_top: corner(1, 1) };
  expect(normalizeOzonMapViewport(point)).toEqual(point);
  expect(normalizeOzonMapViewport({ left_bottom: corner(1, 179), right_top: corner(2, -179) })).toBeNull();
});

test('the first area reaches 25 km from the middle of Moscow', () => {
  const { left_bottom, right_top } = ozonMapViewportAround(initialCenter, 25);
  expect(left_bottom.lat).toBeCloseTo(55.5294, 4);
  expect(left_bottom.long).toBeCloseTo(37.2209, 4);
  expect(right_top.lat).toBeCloseTo(55.9786, 4);
  expect(right_top.long).toBeCloseTo(38.0191, 4);
  expect(ozonMapViewportAround(initialCenter, NaN)).toEqual(ozonMapViewportAround(initialCenter, 1));
});

test('a page is built only from its own proxy or from secure origins that are trusted', () => {
  const proxied = { ...mapResourceConfig('https://api.example'), initialCenter };
  const direct = { ...proxied, resourceProxyUrl: undefined };
  const many = Array.from({ length: 12 }, (_, at) => `https://${at}.example`);
  expect(() => validateOzonMapWidgetConfig(proxied)).not.toThrow();
  expect(() => validateOzonMapWidgetConfig(direct)).not.toThrow();
  for (const [config, code] of [
    [{ ...proxied, resourceProxyUrl: 'https://api.example/maps' }, 'ozon_map_proxy_invalid'],
    [{ ...proxied, trustedResourceOrigins: ['https://b.example'] }, 'ozon_map_proxy_invalid'],
    [{ ...proxied, resourceProxyUrl: 'http://api.example/supply/map-assets' }, 'map_api_origin_invalid'],
    [{ ...direct, trustedResourceOrigins: [] }, 'ozon_map_resource_origins_invalid'],
    [
      { ...direct, trustedResourceOrigins: ['https://api.example', ...many] },
      'ozon_map_resource_origins_invalid',
    ],
    [{ ...direct, trustedResourceOrigins: ['http://a.example'] }, 'ozon_map_resource_origin_invalid'],
    [{ ...direct, maplibreCssUrl: 'https://api.example:8443/x' }, 'ozon_map_css_url_invalid'],
    [{ ...direct, officialLogoUrl: 'https://c.example/logo' }, 'ozon_map_resource_origin_not_allowed'],
    [{ ...direct, initialCenter: { ...initialCenter, latitude: 91 } }, 'ozon_map_initial_center_invalid'],
    [{ ...direct, initialCenter: { ...initialCenter, zoom: 20 } }, 'ozon_map_initial_center_invalid'],
  ] as const) {
    expect(() =>
      validateOzonMapWidgetConfig({ ...config, trustedResourceOrigins: [...config.trustedResourceOrigins] }),
    ).toThrow(code);
  }
});
