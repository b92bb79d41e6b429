import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from('89504e470d0a1a0a', 'hex');
const EIGHT_BITS_INDEXED = Buffer.from([8, 3, 0, 0, 0]);
const NO_FILTER = 0;
const PALETTE_SIZE = 48;

/** Red, green, blue and alpha in one number. */
type Color = number;

function bytesOf(number: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(number);
  return bytes;
}

/** A PNG with a small palette and full transparency: for flat drawings, a fraction of a screenshot's size. */
export function palettePng(rgba: Buffer, width: number): Buffer {
  const pixels = Array.from({ length: rgba.length / 4 }, (_, at) => rgba.readUInt32BE(at * 4));
  const { palette, indexOf } = choosePalette(pixels);
  const height = pixels.length / width;
  const rows = Array.from({ length: height }, (_, y) =>
    Buffer.from([NO_FILTER, ...pixels.slice(y * width, (y + 1) * width).map(indexOf)]),
  );
  return Buffer.concat([
    SIGNATURE,
    chunk('IHDR', [bytesOf(width), bytesOf(height), EIGHT_BITS_INDEXED]),
    chunk(
      'PLTE',
      palette.map((color) => bytesOf(color).subarray(0, 3)),
    ),
    chunk(
      'tRNS',
      palette.map((color) => bytesOf(color).subarray(3)),
    ),
    chunk('IDAT', [deflateSync(Buffer.concat(rows), { level: 9 })]),
    chunk('IEND', []),
  ]);
}

/** Keeps adding the colour whose absence would show most. */
function choosePalette(pixels: Color[]) {
  const uses = new Map<Color, { count: number; index: number; error: number }>();
  for (const color of pixels) {
    uses.set(color, { count: (uses.get(color)?.count ?? 0) + 1, index: 0, error: Number.MAX_SAFE_INTEGER });
  }
  const palette: Color[] = [];
  while (palette.length < Math.min(PALETTE_SIZE, uses.size)) {
    const [chosen] = [...uses].reduce((a, b) => (a[1].count * a[1].error >= b[1].count * b[1].error ? a : b));
    for (const [color, use] of uses) {
      const error = distance(color, chosen);
      if (error < use.error) Object.assign(use, { index: palette.length, error });
    }
    palette.push(chosen);
  }
  return { palette, indexOf: (color: Color) => uses.get(color)?.index ?? 0 };
}

/** The fainter two pixels are, the less their hues matter. */
function distance(a: Color, b: Color): number {
  const seen = (color: Color, shift: number) => ((color >>> shift) & 255) * (shift ? (color & 255) / 255 : 1);
  return [24, 16, 8, 0].reduce((sum, shift) => sum + (seen(a, shift) - seen(b, shift)) ** 2, 0);
}

function chunk(type: string, parts: Buffer[]): Buffer {
  const content = Buffer.concat([Buffer.from(type), ...parts]);
  return Buffer.concat([bytesOf(content.length - type.length), content, bytesOf(crc32(content))]);
}
