// Turns flat shapes into a lit relief. A field holds one number for each pixel, row by row.
type Field = Float32Array;

/** Blows the shape up like a cushion: a limb comes out as deep as it is wide. Its rim must be empty. */
export function inflate(shape: Field, width: number): Field {
  const inside = [...shape.keys()].filter((at) => shape[at]! > 0.5);
  const field = new Float32Array(shape.length);
  // Solves Poisson's equation by over-relaxation; across a strip, the root of the solution is a half circle.
  for (let pass = 0; pass < 600; pass++) {
    for (const at of inside) {
      const around = field[at - 1]! + field[at + 1]! + field[at - width]! + field[at + width]!;
      field[at]! += 1.97 * ((around + 2) / 4 - field[at]!);
    }
  }
  return field.map((value) => Math.sqrt(Math.max(value, 0)));
}

function average(field: Field, radius: number, step: number): Field {
  const result = new Float32Array(field.length);
  const at = (index: number) => (index >= 0 && index < field.length ? field[index]! : 0);
  for (let start = 0; start < step; start++) {
    let sum = 0;
    for (let index = start - radius * step; index < field.length; index += step) {
      sum += at(index + radius * step);
      if (index >= 0) result[index] = sum / (2 * radius + 1);
      sum -= at(index - radius * step);
    }
  }
  return result;
}

/** Three moving averages each way come close to a Gaussian blur. */
export function soften(field: Field, width: number, radius: number): Field {
  return [1, width, 1, width, 1, width].reduce((soft, step) => average(soft, radius, step), field);
}

type Triple = [number, number, number];

const SHADOW: Triple = [13, 15, 19];

/** x points right, y down, z at the viewer. The higher `focus`, the smaller the lit patch. */
const LIGHTS: { from: Triple; color: Triple; focus: number }[] = [
  { from: [-0.5, -0.55, 0.67], color: [98, 96, 93], focus: 2.2 },
  { from: [-0.3, -0.35, 0.89], color: [26, 24, 20], focus: 22 },
  { from: [0.6, 0.2, 0.77], color: [15, 17, 21], focus: 1 },
  { from: [0.95, -0.28, -0.1], color: [170, 148, 106], focus: 3.2 },
  { from: [-0.95, -0.2, -0.22], color: [70, 64, 52], focus: 4 },
];

/** The relief as red, green, blue and alpha bytes: graphite, with a champagne light along its edge. */
export function light(heights: Field, outline: Field, width: number): Uint8Array {
  const pixels = new Uint8Array(heights.length * 4);
  const surroundings = soften(heights, width, 9);
  outline.forEach((coverage, at) => {
    if (!coverage) return;
    const x = (heights[at - 1]! - heights[at + 1]!) / 2;
    const y = (heights[at - width]! - heights[at + width]!) / 2;
    const length = Math.hypot(x, y, 1);
    const hollow = Math.max(0, surroundings[at]! - heights[at]!);
    const color: Triple = [...SHADOW];
    for (const { from, color: lamp, focus } of LIGHTS) {
      const facing = Math.max(0, (x * from[0] + y * from[1] + from[2]) / length);
      lamp.forEach((value, channel) => (color[channel]! += (value * facing ** focus) / (1 + hollow / 6)));
    }
    pixels.set([...color.map((value) => Math.min(255, Math.round(value))), coverage * 255], at * 4);
  });
  return pixels;
}
