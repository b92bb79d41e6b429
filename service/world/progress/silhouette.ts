import { encodePng } from '../png';

const WIDTH = 180;
const HEIGHT = 300;
const BACKDROP = 226;
const FIGURE = 96;

/** From head to foot: how far down, and half the width seen from the front and from the side. */
const OUTLINE: [down: number, front: number, side: number][] = [
  [0.04, 0, 0],
  [0.05, 0.025, 0.03],
  [0.09, 0.042, 0.05],
  [0.13, 0.036, 0.044],
  [0.16, 0.022, 0.026],
  [0.185, 0.028, 0.032],
  [0.215, 0.115, 0.05],
  [0.25, 0.125, 0.065],
  [0.32, 0.11, 0.072],
  [0.42, 0.088, 0.058],
  [0.51, 0.106, 0.07],
  [0.6, 0.104, 0.062],
  [0.73, 0.08, 0.044],
  [0.79, 0.082, 0.046],
  [0.93, 0.056, 0.026],
  [0.955, 0.066, 0.05],
  [0.965, 0, 0],
];
/** Below this the legs part, as seen from the front. */
const LEGS_FROM = 0.54;

function halfWidthAt(down: number, side: 1 | 2): number {
  const below = OUTLINE.findIndex(([at]) => at > down);
  const [from, to] = [OUTLINE[below - 1], OUTLINE[below]];
  if (!from || !to) return 0;
  const way = (1 - Math.cos((Math.PI * (down - from[0])) / (to[0] - from[0]))) / 2;
  return from[side] + (to[side] - from[side]) * way;
}

/** Stands in for the photos that the seeded members have taken: a standing figure, as a grey PNG. */
export function silhouette(view: 'front' | 'side'): Uint8Array {
  const pixels = new Uint8Array(WIDTH * HEIGHT).fill(BACKDROP);
  for (let y = 0; y < HEIGHT; y++) {
    const half = halfWidthAt(y / HEIGHT, view === 'front' ? 1 : 2) * HEIGHT;
    const gap = view === 'front' ? Math.max(0, y / HEIGHT - LEGS_FROM) * 0.09 * HEIGHT : 0;
    for (let x = 0; x < WIDTH; x++) {
      const aside = Math.abs(x + 0.5 - WIDTH / 2);
      if (aside < half && aside >= gap) pixels[y * WIDTH + x] = FIGURE;
    }
  }
  return encodePng({ width: WIDTH, height: HEIGHT, colours: 'grey', pixels });
}
