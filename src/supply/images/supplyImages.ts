import { API_BASE } from '@/lib/api/apiAccess';
import { readText } from '@/lib/read';
import { pictures } from '@/platform/pictures';

const IMAGES = `${API_BASE}/supply-images/`;
const THUMBNAILS = `${API_BASE}/supply-thumbnails/`;
/** Only the pictures that the service makes itself have a small copy. */
const HAS_THUMBNAIL = /^supply_[\da-f]+\.(png|jpe?g|webp)$/i;

/** Takes what the service names a picture by: a file, a path, a whole address or the data itself. */
export function resolveSupplyImageUri(value: unknown): string | null {
  const text = readText(value);
  if (!text) return null;
  if (/^https?:\/\//i.test(text) || text.startsWith('data:')) return text;
  return (text.startsWith('/') ? API_BASE : IMAGES) + text;
}

/** The small copy, or the picture itself where there is none. */
export function resolveSupplyThumbnailUri(value: unknown): string | null {
  const uri = resolveSupplyImageUri(value);
  if (!uri?.startsWith(IMAGES)) return uri;
  const file = uri.slice(IMAGES.length);
  return HAS_THUMBNAIL.test(file) ? THUMBNAILS + file : uri;
}

/** Never fails; false when a picture could not be loaded. */
export async function prefetchSupplyThumbnails(values: readonly unknown[] = []): Promise<boolean> {
  const uris = values.map(resolveSupplyThumbnailUri).filter((uri) => uri !== null);
  const addresses = [...new Set(uris.filter((uri) => !uri.startsWith('data:')))];
  return addresses.length === 0 || pictures.prefetch(addresses).catch(() => false);
}
