import { crc32, deflateSync } from 'node:zlib';

const SIGNATURE = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
const COLOUR_TYPES = { grey: 0, rgb: 2 };
const BYTES_PER_PIXEL = { grey: 1, rgb: 3 };

function chunk(type: string, data: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(type, 'latin1'), data]);
  const frame = Buffer.alloc(8);
  frame.writeUInt32BE(data.length, 0);
  frame.writeUInt32BE(crc32(named), 4);
  return Buffer.concat([frame.subarray(0, 4), named, frame.subarray(4)]);
}

interface Raster {
  width: number;
  height: number;
  colours: keyof typeof COLOUR_TYPES;
  /** Row by row. */
  pixels: Uint8Array;
}

export function encodePng({ width, height, colours, pixels }: Raster): Uint8Array {
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, COLOUR_TYPES[colours]], 8);
  const stride = width * BYTES_PER_PIXEL[colours];
  const NO_FILTER = Buffer.from([0]);
  const rows = Array.from({ length: height }, (_, y) => [
    NO_FILTER,
    pixels.subarray(y * stride, (y + 1) * stride),
  ]);
  const body = [chunk('IHDR', header), chunk('IDAT', deflateSync(Buffer.concat(rows.flat())))];
  return Buffer.concat([SIGNATURE, ...body, chunk('IEND', Buffer.alloc(0))]);
}
