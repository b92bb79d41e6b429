/**
 * Turns the table in lint/areas.js into import zones, one for each layer below app and one for
 * each area folder in src. The table is checked first, and a circle or a missing file throws.
 */
const { existsSync, readdirSync } = require('node:fs');
const { join } = require('node:path');
const { buildsOn, offers } = require('./areas');

const SRC = join(__dirname, '../src');
const LAYERS = ['app', 'ui', 'lib', 'platform'];

const areas = readdirSync(SRC, { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && !LAYERS.includes(entry.name))
  .map((entry) => entry.name);

const filesOfferedBy = (area) => (offers[area] ?? []).map((file) => `${area}/${file}`);

/**
 * The trail holds the areas on the way here, so two areas may share a base without counting as a
 * circle.
 */
function refuseCircles(area, trail = []) {
  if (trail.includes(area)) throw new Error(`lint/areas.js has a circle: ${[...trail, area].join(' → ')}`);
  for (const base of buildsOn[area] ?? []) refuseCircles(base, [...trail, area]);
}

function refuseMissing(file) {
  if (!existsSync(join(SRC, file))) throw new Error(`lint/areas.js offers src/${file}, which is not there`);
}

/**
 * Forbids all of src except the folder itself and what is listed. Offers aren't passed on:
 * dayPanels gets what plan offers, not what coaching offers to plan.
 */
const mayImport = (folder, allowed) => ({
  target: `./src/${folder}`,
  from: './src',
  except: [folder, ...allowed].map((name) => `./${name}`),
  message: 'Imports point one way: app → area → ui → lib → platform. Between areas, lint/areas.js decides.',
});

for (const area of Object.keys(buildsOn)) refuseCircles(area);
Object.keys(offers).flatMap(filesOfferedBy).forEach(refuseMissing);

/** For the rule import/no-restricted-paths. */
module.exports = [
  mayImport('platform', []),
  mayImport('lib', ['platform']),
  mayImport('ui', ['lib', 'platform']),
  ...areas.map((area) =>
    mayImport(area, ['ui', 'lib', 'platform', ...(buildsOn[area] ?? []).flatMap(filesOfferedBy)]),
  ),
];
