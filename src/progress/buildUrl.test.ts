/*
 * Checks buildUrl with an empty path, one with and one without a leading slash, and a full
 * address.
 */
import { API_BASE } from '@/lib/api/apiAccess';
import { buildUrl } from './buildUrl';

test.each([
  ['', ''],
  ['/body-photos/a', `${API_BASE}/body-photos/a`],
  ['body-photos/a', `${API_BASE}/body-photos/a`],
  ['https://photos.example/a', 'https://photos.example/a'],
])('the photo %p is loaded from %p', (path, url) => expect(buildUrl(path)).toBe(url));
