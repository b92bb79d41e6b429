import { mapResourceConfig } from './mapResourceConfig';
import { serializeForInjection } from './serializeForInjection';

/** The public host to which the map's style refers. No page ever reaches it. */
const TILE_HOST = 'https://tiles.openfreemap.org';

/**
 * The text of the function through which the map library passes each address before it asks for it. Those of the
 * public tile host lead to the service's proxy instead, and any other stranger is refused.
 */
export function mapTransformScript(proxyUrl: string): string {
  if (!proxyUrl) return '(url) => ({ url })';
  if (mapResourceConfig(new URL(proxyUrl).origin).resourceProxyUrl !== proxyUrl) {
    throw new Error('map_proxy_url_invalid');
  }
  return `(url) => {
    const proxy = ${serializeForInjection(proxyUrl)};
    const { href, origin, pathname } = new URL(url);
    if (origin === ${serializeForInjection(TILE_HOST)}) {
      if (href !== origin + pathname) throw new Error('map_resource_invalid');
      const name = decodeURIComponent(pathname.slice(1));
      return { url: proxy + '?resource=' + encodeURIComponent(name), credentials: 'omit' };
    }
    if (origin + pathname !== proxy) throw new Error('map_resource_origin_invalid');
    return { url, credentials: 'omit' };
  }`;
}
