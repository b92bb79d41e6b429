import { clamp } from '@/lib/numbers';

export interface Point {
  x: number;
  y: number;
}

/** How a picture lies in its frame: enlarged, and moved from the middle. */
export interface Zoom extends Point {
  scale: number;
}

export const WHOLE: Zoom = { scale: 1, x: 0, y: 0 };
const MAX_SCALE = 4;

const middleOf = ([first, second = first]: Point[]): Point =>
  first && second ? { x: (first.x + second.x) / 2, y: (first.y + second.y) / 2 } : { x: 0, y: 0 };

const spread = ([first, second]: Point[]) =>
  first && second ? Math.hypot(first.x - second.x, first.y - second.y) : 0;

/**
 * What lay under the fingers stays under them. The fingers, one or two of them, are measured from the frame's middle;
 * the picture never leaves the frame.
 */
export function zoomBy(
  zoom: Zoom,
  before: Point[],
  now: Point[],
  frame: { width: number; height: number },
): Zoom {
  const scale = clamp((zoom.scale * (spread(now) || 1)) / (spread(before) || 1), 1, MAX_SCALE);
  const from = middleOf(before);
  const to = middleOf(now);
  const growth = scale / zoom.scale;
  const place = (axis: 'x' | 'y', size: number) => {
    const reach = ((scale - 1) * size) / 2;
    return clamp(to[axis] - (from[axis] - zoom[axis]) * growth, -reach, reach);
  };
  return { scale, x: place('x', frame.width), y: place('y', frame.height) };
}
