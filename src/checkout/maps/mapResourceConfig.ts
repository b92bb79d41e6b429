import { API_BASE } from '@/lib/api/apiAccess';

/** Where the map pages find what they are made of: everything lies on the service's own origin. */
export type MapResourceConfig = ReturnType<typeof mapResourceConfig>;

/**
 * Only a development build asks its service over plain http, and such a service serves the maps too. Empty in a
 * release, which takes maps over https alone.
 */
export const LOCAL_MAP_TEST_ORIGIN = API_BASE.startsWith('http:') ? API_BASE : '';

export const isLocalMapTestUrl = ({ origin }: URL) =>
  LOCAL_MAP_TEST_ORIGIN !== '' && origin === LOCAL_MAP_TEST_ORIGIN;

/** Takes the API's base address; fails if that is more than a secure origin. */
export function mapResourceConfig(apiBase: string) {
  const address = new URL(apiBase);
  const { origin } = address;
  // Anything beyond the origin, such as a name, a path or a query, makes the address longer.
  const isBare = address.href === `${origin}/`;
  if (!isBare || (address.protocol !== 'https:' && !isLocalMapTestUrl(address))) {
    throw new Error('map_api_origin_invalid');
  }

  const resourceProxyUrl = `${origin}/supply/map-assets`;
  const resource = (name: string) => `${resourceProxyUrl}?resource=${encodeURIComponent(name)}`;
  return {
    resourceProxyUrl,
    /** The address under which a page is shown. It is never asked for. */
    documentUrl: `${origin}/supply/map-document`,
    maplibreScriptUrl: resource('maplibre.js'),
    maplibreCssUrl: resource('maplibre.css'),
    mapStyleUrl: resource('styles/liberty'),
    officialLogoUrl: resource('ozon-logo.png'),
    trustedResourceOrigins: [origin],
  };
}
