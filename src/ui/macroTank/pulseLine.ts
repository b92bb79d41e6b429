/** The heart-monitor line of a row. Its shape follows from row and seed alone, so it holds still while figures change. */
import { clamp } from '@/lib/numbers';

export const CHART = { width: 240, height: 45, level: 21 } as const;

const SAMPLE_STEP = 1.1;
const SHORTEST_LINE = 0.2;

/** A place within the beat, from 0 to 1, and how far below the baseline the line is there. */
type BeatPoint = readonly [place: number, offset: number];

// prettier-ignore
const BEATS: readonly (readonly BeatPoint[])[] = [
  [[0.24, 0.1], [0.29, -15.4], [0.335, 13.1], [0.39, -1.7], [0.64, 2.4], [1, 0]],
  [[0.16, 1.1], [0.205, -18.2], [0.255, 4.6], [0.34, 0], [0.72, -2.7], [1, 0]],
  [[0.18, 0], [0.225, 15.6], [0.265, -8.6], [0.33, 0.4], [0.58, 3.3], [0.78, -2.2], [1, 0]],
  [[0.13, -4.2], [0.19, 9.8], [0.245, -14.5], [0.315, 12.7], [0.39, -0.6], [1, 0]],
  [[0.42, 0.1], [0.465, -16.8], [0.515, 15.1], [0.575, -0.9], [0.87, -3.4], [1, 0]],
  [[0.11, 5.2], [0.19, -3.3], [0.36, 0.2], [0.42, -13.6], [0.47, 10.8], [0.79, 2.2], [1, 0]],
];
const BEAT_START: BeatPoint = [0, 0];

/** The line's height at `x`, which is in percent of the chart's width. */
export function pulseY(x: number, row: number, seed: number): number {
  const beatLength = 9.4 + 0.74 * ((seed + 17 * row) % 6);
  const shifted = x + 4.73 * row + 0.17 * (seed % 23);
  const beat = Math.floor(shifted / beatLength);
  const points = BEATS[(seed + 11 * row + 5 * beat + 7 * (beat % 4)) % BEATS.length] ?? [];
  const offset = offsetAt((shifted % beatLength) / beatLength, points);
  return clamp(baseline(x, row, seed) + offset * gain(x, beat, row, seed), 4.2, 40.4);
}

/** The line between two shares of the width, as a path; empty when there is next to nothing between them. */
export function wavePath(from: number, to: number, row: number, flat: boolean, seed: number): string {
  const start = clamp(from, 0, 1) * CHART.width;
  const end = clamp(to, 0, 1) * CHART.width;
  if (end - start <= SHORTEST_LINE) return '';

  const point = (x: number) =>
    `${hundredths(x)} ${hundredths(flat ? CHART.level : pulseY((x / CHART.width) * 100, row, seed))}`;
  const points: string[] = [];
  for (let x = start; x <= end; x += SAMPLE_STEP) points.push(point(x));
  return `M${[...points, point(end)].join('L')}`;
}

const hundredths = (value: number) => Math.round(value * 100) / 100;

function offsetAt(place: number, points: readonly BeatPoint[]): number {
  let before = BEAT_START;
  for (const next of points) {
    if (next[0] >= place)
      return before[1] + ((next[1] - before[1]) * (place - before[0])) / (next[0] - before[0]);
    before = next;
  }
  return 0;
}

function baseline(x: number, row: number, seed: number): number {
  const slow = Math.sin(x * (0.05 + 0.011 * row) + 0.0009 * seed);
  const quick = Math.sin(0.137 * x + row + 0.0021 * seed);
  return 22 + 0.58 * slow + 0.42 * quick;
}

/** Beats are stronger at the start of the line, and no two are quite alike. */
function gain(x: number, beat: number, row: number, seed: number): number {
  const fading = 0.88 + 0.22 * Math.max(0, 1 - x / 92) + 0.05 * (row % 2);
  const slow = Math.sin(1.91 * beat + 0.73 * row + 0.013 * seed);
  const quick = Math.sin(3.17 * beat + row + 0.007 * seed);
  return fading * (0.92 + 0.16 * slow + 0.11 * quick);
}
