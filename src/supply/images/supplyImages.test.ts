import { API_BASE } from '@/lib/api/apiAccess';
import { prefetched } from '@/platform/pictures.memory';
import { prefetchSupplyThumbnails, resolveSupplyImageUri, resolveSupplyThumbnailUri } from './supplyImages';

const FILE = 'supply_0Af9.WEBP';

test.each([
  [' ', null, null],
  [FILE, `${API_BASE}/supply-images/${FILE}`, `${API_BASE}/supply-thumbnails/${FILE}`],
  [`/supply-images/${FILE}`, `${API_BASE}/supply-images/${FILE}`, `${API_BASE}/supply-thumbnails/${FILE}`],
  [`${FILE}?v=2`, `${API_BASE}/supply-images/${FILE}?v=2`, `${API_BASE}/supply-images/${FILE}?v=2`],
  ['jar.png', `${API_BASE}/supply-images/jar.png`, `${API_BASE}/supply-images/jar.png`],
  ['HTTPS://cdn.example/jar.png', 'HTTPS://cdn.example/jar.png', 'HTTPS://cdn.example/jar.png'],
  ['data:image/png;base64,AA', 'data:image/png;base64,AA', 'data:image/png;base64,AA'],
])('the picture "%s" is found whole and small', (value, whole, small) => {
  expect(resolveSupplyImageUri(value)).toBe(whole);
  expect(resolveSupplyThumbnailUri(value)).toBe(small);
});

test('pictures are fetched ahead once each, and one that fails harms nobody', async () => {
  expect(
    await prefetchSupplyThumbnails([FILE, '', `/supply-images/${FILE}`, 'data:image/png;base64,AA']),
  ).toBe(true);
  expect(prefetched.addresses).toEqual([`${API_BASE}/supply-thumbnails/${FILE}`]);
  prefetched.fails = true;
  expect(await prefetchSupplyThumbnails([FILE])).toBe(false);
  expect(await prefetchSupplyThumbnails(['data:image/png;base64,AA'])).toBe(true);
});
