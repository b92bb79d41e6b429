/*
 * Checks that the theme's colours can be read, by working out contrast ratios as WCAG defines
 * them. Translucent colours are first painted over what lies beneath, because their contrast
 * depends on the ground.
 */
import { lines, surfaces, tones } from './theme';
import { vmPremiumTheme } from './vmPremiumTheme';

/** The red, green and blue that result from painting the colours over one another. */
function paint(...layers: string[]): number[] {
  // Layers go from the bottom up, starting on black. White at opacity 0.5 over black gives 127.5
  // in each channel.
  return layers.reduce(
    (under, color) => {
      const parts = color.startsWith('#')
        ? color.match(/\w\w/g)?.map((hex) => parseInt(hex, 16))
        : color.match(/[\d.]+/g)?.map(Number);
      const opacity = parts?.[3] ?? 1;
      // An unreadable colour gives NaN here. The surface test negates `>=` so that NaN counts as
      // too faint instead of slipping through.
      return under.map((channel, index) => channel * (1 - opacity) + Number(parts?.[index]) * opacity);
    },
    [0, 0, 0],
  );
}

function luminance(channels: number[]): number {
  const [red = 0, green = 0, blue = 0] = channels
    .map((channel) => channel / 255)
    .map((share) => (share <= 0.04045 ? share / 12.92 : ((share + 0.055) / 1.055) ** 2.4));
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue;
}

function contrast(color: string, ...ground: string[]): number {
  const pair = [paint(...ground, color), paint(...ground)].map((channels) => luminance(channels) + 0.05);
  return Math.max(...pair) / Math.min(...pair);
}

/**
 * Left out below because it is meant for the accent fill, not for the surfaces.
 */
const { onAccent, ...onSurfaces } = tones;

test.each(Object.entries({ ...onSurfaces, ...vmPremiumTheme.nutrient }))(
  '%s text reads on every surface',
  (_, color) => {
    // A tint is at its lightest on a sheet.
    const tooFaint = Object.entries(surfaces).filter(
      ([, surface]) => !(contrast(color, surfaces.raised, surface) >= 4.5),
    );
    expect(tooFaint).toEqual([]);
  },
);

test.each([
  ['the label of a main button', onAccent, tones.accent, 4.5],
  ['the label of a pressed main button', onAccent, tones.accentSoft, 4.5],
  ['the outline of a field on a sheet', lines.control, surfaces.raised, 3],
])('%s stands out', (_, color, ground, least) => {
  expect(contrast(color, ground)).toBeGreaterThanOrEqual(least);
});
