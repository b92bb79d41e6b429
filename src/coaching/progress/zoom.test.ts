import { WHOLE, type Zoom, zoomBy } from './zoom';

const frame = { width: 400, height: 800 };
const at = (x: number, y: number) => ({ x, y });

test.each<[string, Zoom, ReturnType<typeof at>[], ReturnType<typeof at>[], Zoom]>([
  [
    'what lies between two fingers stays there',
    WHOLE,
    [at(50, 100), at(150, 100)],
    [at(0, 100), at(200, 100)],
    { scale: 2, x: -100, y: -100 },
  ],
  [
    'one finger moves it up to its edge',
    { scale: 2, x: 0, y: 0 },
    [at(0, 0)],
    [at(500, 30)],
    { scale: 2, x: 200, y: 30 },
  ],
  ['a whole picture stays where it is', WHOLE, [at(0, 0)], [at(90, 90)], WHOLE],
  [
    'it grows fourfold at most',
    { scale: 3, x: 0, y: 0 },
    [at(-10, 0), at(10, 0)],
    [at(-90, 0), at(90, 0)],
    { scale: 4, x: 0, y: 0 },
  ],
])('%s', (_name, zoom, before, now, expected) => {
  const { scale, x, y } = zoomBy(zoom, before, now, frame);
  expect({ scale, x: x + 0, y: y + 0 }).toEqual(expected);
});
