/** Drawn stand-ins for the photos that trainers and wards publish. They show nobody. */
import { memoized } from '../../memo';
import { encodePng } from '../../png';

type Colour = readonly [red: number, green: number, blue: number];

/** How far a point lies outside the shape, in pixels; below 0 within it. */
type Shape = (x: number, y: number) => number;

const SIZE = 240;
const MIDDLE = SIZE / 2;

/** `Math.hypot` takes many times as long. */
const length = (x: number, y: number) => Math.sqrt(x * x + y * y);

const ellipse =
  (centreX: number, centreY: number, radiusX: number, radiusY: number): Shape =>
  (x, y) =>
    (length((x - centreX) / radiusX, (y - centreY) / radiusY) - 1) * Math.min(radiusX, radiusY);

/** A line with round ends, thicker or thinner towards its end. */
const limb =
  (from: [x: number, y: number], to: [x: number, y: number], thick: number, thickAtEnd = thick): Shape =>
  (x, y) => {
    const alongX = to[0] - from[0];
    const alongY = to[1] - from[1];
    const way = ((x - from[0]) * alongX + (y - from[1]) * alongY) / (alongX * alongX + alongY * alongY);
    const at = Math.min(1, Math.max(0, way));
    const distance = length(x - from[0] - at * alongX, y - from[1] - at * alongY);
    return distance - thick - at * (thickAtEnd - thick);
  };

const above =
  (limitY: number, shape: Shape): Shape =>
  (x, y) =>
    Math.max(shape(x, y), y - limitY);

/** Layer by layer, so that the loops stay tight: a page of trainers asks for many drawings at once. */
function paint(backdrop: Colour, layers: [Shape, Colour][]): Uint8Array {
  const pixels = new Uint8ClampedArray(SIZE * SIZE * 3);
  for (let at = 0; at < pixels.length; at++) {
    const light = 1.04 - (0.1 * at) / pixels.length;
    pixels[at] = (backdrop[at % 3] ?? 0) * light;
  }
  for (const [shape, [red, green, blue]] of layers) {
    for (let at = 0; at < pixels.length; at += 3) {
      const pixel = at / 3;
      const cover = 0.5 - shape((pixel % SIZE) + 0.5, Math.floor(pixel / SIZE) + 0.5);
      if (cover <= 0) continue;
      const share = Math.min(1, cover);
      pixels[at] = mix(pixels[at], red, share);
      pixels[at + 1] = mix(pixels[at + 1], green, share);
      pixels[at + 2] = mix(pixels[at + 2], blue, share);
    }
  }
  return encodePng({ width: SIZE, height: SIZE, colours: 'rgb', pixels: new Uint8Array(pixels) });
}

const mix = (below = 0, above = 0, share = 1) => below + share * (above - below);

const BACKDROPS: Colour[] = [
  [214, 226, 222],
  [228, 220, 208],
  [212, 220, 234],
  [230, 214, 214],
  [222, 226, 206],
];
const SKINS: Colour[] = [
  [226, 188, 160],
  [198, 152, 120],
  [238, 204, 180],
  [166, 120, 92],
];
const HAIRS: Colour[] = [
  [62, 48, 42],
  [120, 84, 56],
  [44, 44, 52],
  [176, 142, 96],
  [150, 150, 154],
];
const SHIRTS: Colour[] = [
  [52, 92, 96],
  [148, 82, 66],
  [64, 76, 116],
  [96, 110, 72],
  [92, 70, 98],
  [70, 74, 80],
];

const pick = <Item>(items: Item[], at: number) => items[at % items.length] as Item;
const shaded = (colour: Colour, light: number): Colour => [
  colour[0] * light,
  colour[1] * light,
  colour[2] * light,
];

/** Head and shoulders without a face; each number has its own colours and hair. */
export const portrait = memoized((number: number, hasLongHair: boolean) => {
  const skin = pick(SKINS, number);
  const hair = pick(HAIRS, number * 3 + 1);
  const behind: Shape = hasLongHair ? ellipse(MIDDLE, 112, 54, 66) : ellipse(MIDDLE, 88, 46, 46);
  return paint(pick(BACKDROPS, number), [
    [behind, hair],
    [ellipse(MIDDLE, 250, 92, 74), pick(SHIRTS, number)],
    [limb([MIDDLE, 130], [MIDDLE, 176], 19), shaded(skin, 0.9)],
    [ellipse(MIDDLE, 104, 40, 49), skin],
    [above(hasLongHair ? 82 : 76, ellipse(MIDDLE, 98, 43, 50)), hair],
  ]);
});

/** A figure down to the knees; `girth` 1 is slim, 1.4 is stout. */
export const figure = memoized((number: number, girth: number) => {
  const skin = pick(SKINS, number);
  const shirt = pick(SHIRTS, number);
  const shorts = shaded(shirt, 0.6);
  const side = (way: 1 | -1): [Shape, Colour][] => [
    [limb([MIDDLE + way * 13 * girth, 158], [MIDDLE + way * 15 * girth, 250], 13 * girth, 9 * girth), skin],
    [limb([MIDDLE + way * 34, 82], [MIDDLE + way * (34 + 12 * girth), 150], 8 * girth, 6), skin],
    [limb([MIDDLE + way * 13 * girth, 156], [MIDDLE + way * 14 * girth, 186], 14 * girth), shorts],
  ];
  return paint(pick(BACKDROPS, number), [
    ...side(-1),
    ...side(1),
    [limb([MIDDLE, 50], [MIDDLE, 74], 8), shaded(skin, 0.9)],
    [limb([MIDDLE - 25, 84], [MIDDLE + 25, 84], 13), shirt],
    [limb([MIDDLE, 92], [MIDDLE, 146], 28, 27 * girth), shirt],
    [ellipse(MIDDLE, 36, 16, 20), skin],
    [above(26, ellipse(MIDDLE, 33, 17.5, 20)), pick(HAIRS, number)],
  ]);
});
