import { Answer, refusal } from '../../frame/answer';
import { text } from '../../frame/fields';
import { openRoute, type Area } from '../../frame/route';
import { readMapAsset } from '../../world/supply/map/mapAssets';

const readAsset = openRoute('GET /supply/map-assets', { query: { resource: text } }, ({ query }) => {
  const asset = readMapAsset(query.resource);
  if (!asset) throw refusal(404, 'map_asset_not_found');
  return new Answer(200, asset.content, {
    'Content-Type': asset.type,
    'Cache-Control': 'public, max-age=86400',
  });
});

export const supplyMapAssetsArea: Area = { routes: [readAsset] };
