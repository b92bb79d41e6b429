/** Where a line runs in its drawing: the oldest value at the left, the highest at the top. */
interface Frame {
  left: number;
  right: number;
  top: number;
  bottom: number;
  /** The height of values that are all equal. */
  level: number;
}

type PlotPoint = [x: number, y: number];

/** Equal distances, whatever time lies between the values. A single value stands at the left end. */
export function linePoints(values: readonly number[], frame: Frame): PlotPoint[] {
  const lowest = Math.min(...values);
  const highest = Math.max(...values);
  const step = (frame.right - frame.left) / Math.max(1, values.length - 1);
  const scale = (frame.bottom - frame.top) / (highest - lowest);
  return values.map((value, at) => [
    frame.left + at * step,
    highest === lowest ? frame.level : frame.top + (highest - value) * scale,
  ]);
}

/** As a polyline wants them. */
export const polylinePoints = (points: readonly PlotPoint[]) =>
  points.map(([x, y]) => `${x.toFixed(1)},${y.toFixed(1)}`).join(' ');
