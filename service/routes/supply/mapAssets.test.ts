import { startService } from '@testing/startService';
import { TOWNS } from '../../world/supply/directory';

test('the map shows every town of the directories by name', async () => {
  const { status, headers, body } = await startService().call(
    null,
    'GET /supply/map-assets?resource=styles%2Fliberty',
  );
  expect(status).toBe(200);
  expect(headers.get('cache-control')).toMatch(/^public/);
  const names = body.sources.land.data.features.map(
    ({ properties }: { properties: { name?: string } }) => properties.name,
  );
  expect(names).toEqual(expect.arrayContaining(TOWNS.map(({ name }) => name)));
});

test.each(['planet', 'constructor', '../package.json'])('no asset is called "%s"', async (name) => {
  const { status } = await startService().call(
    null,
    `GET /supply/map-assets?resource=${encodeURIComponent(name)}`,
  );
  expect(status).toBe(404);
});
