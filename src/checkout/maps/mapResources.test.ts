import { mapResourceConfig } from './mapResourceConfig';
import { mapTransformScript } from './mapTransformScript';
import { callIntoPage } from './serializeForInjection';

const ORIGIN = 'https://service.velmolab.example';

test('everything of a map page lies on the origin of the service', () => {
  const config = mapResourceConfig(`${ORIGIN}:8443/`);
  expect(config.mapStyleUrl).toBe(`${ORIGIN}:8443/supply/map-assets?resource=styles%2Fliberty`);
  expect(config.trustedResourceOrigins).toEqual([`${ORIGIN}:8443`]);
});

test.each([
  'http://service.velmolab.example',
  `${ORIGIN}/v1`,
  `${ORIGIN}/?key=1`,
  `${ORIGIN}/?`,
  `${ORIGIN}#maps`,
  'https://name:word@service.velmolab.example',
])('no maps from %s', (address) => {
  expect(() => mapResourceConfig(address)).toThrow('map_api_origin_invalid');
});

describe('the page asks only the proxy', () => {
  const proxy = `${ORIGIN}/supply/map-assets`;
  const tiles = 'https://tiles.openfreemap.org';
  const rewrite = (url: string): unknown => new Function(`return ${mapTransformScript(proxy)}`)()(url);

  test('for a font whose name is encoded, which is still encoded once', () => {
    expect(rewrite(`${tiles}/fonts/Noto%20Sans/1024-1279.pbf`)).toEqual({
      url: `${proxy}?resource=fonts%2FNoto%20Sans%2F1024-1279.pbf`,
      credentials: 'omit',
    });
  });

  test('for what the service has addressed to itself', () => {
    const url = `${proxy}?resource=planet`;
    expect(rewrite(url)).toEqual({ url, credentials: 'omit' });
  });

  test.each([
    [`${tiles}/planet?key=1`, 'map_resource_invalid'],
    [`${tiles}/planet#1`, 'map_resource_invalid'],
    [`https://me@tiles.openfreemap.org/planet`, 'map_resource_invalid'],
    [`${tiles}/%E0%A4%A`, 'URI malformed'],
    [`${ORIGIN}/supply/map-document`, 'map_resource_origin_invalid'],
    ['https://tiles.example/planet', 'map_resource_origin_invalid'],
  ])('and not for %s', (url, code) => {
    expect(() => rewrite(url)).toThrow(code);
  });

  test('and a proxy elsewhere gets no page', () => {
    expect(() => mapTransformScript(`${proxy}/more`)).toThrow('map_proxy_url_invalid');
  });
});

test("a point's name can't leave its place in a script", () => {
  const name = '</script><script>alert(1)//\u2028&';
  const calls: unknown[] = [];
  const script = callIntoPage('page', 'show', [name]);
  expect(script).not.toMatch(/[<>\u2028]/);
  new Function('window', script)({ page: { show: (given: unknown) => calls.push(given) } });
  expect(calls).toEqual([name]);
});
