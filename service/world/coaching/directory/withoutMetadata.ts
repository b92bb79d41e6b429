/*
 * Drops metadata from a picture by cutting the file into the parts its format defines, leaving out
 * the listed ones and joining the rest behind the file header. The image data is copied as it is,
 * not encoded again. WEBP needs a further step, because its header states the file size and the
 * features present.
 */
import type { Picture } from '../../progress/bodyPhotos';

/** The rest of the file follows the last part without a frame of its own. */
interface Part {
  name: string;
  from: number;
  to: number;
}

/** Application data 1 and 13 and comments: they tell the place, the time and the device. */
const JPEG_TELLTALES = ['e1', 'ed', 'fe'];
/**
 * Marker names are in lower case because `toString('hex')` yields lower case.
 */
const JPEG_SCAN = 'da';
const PNG_TELLTALES = ['eXIf', 'tEXt', 'zTXt', 'iTXt', 'tIME'];
const WEBP_TELLTALES = ['EXIF', 'XMP '];
/** In a WEBP's list of features. */
const WEBP_TELLTALE_FLAGS = 0x0c;

function jpegParts(bytes: Buffer): Part[] {
  const parts: Part[] = [];
  let from = 2;
  while (from + 4 <= bytes.length) {
    const name = bytes.toString('hex', from + 1, from + 2);
    // The length counts its own two bytes but not the two of the marker: a part at 2 with length
    // 16 ends at 20.
    const to = name === JPEG_SCAN ? bytes.length : from + 2 + bytes.readUInt16BE(from + 2);
    parts.push({ name, from, to });
    from = to;
  }
  return parts;
}

function pngParts(bytes: Buffer): Part[] {
  const parts: Part[] = [];
  for (let from = 8; from + 12 <= bytes.length; from = parts.at(-1)?.to ?? bytes.length) {
    const name = bytes.toString('latin1', from + 4, from + 8);
    // Twelve bytes frame the data: length, type and checksum, four each. A header chunk of 13
    // bytes at 8 ends at 33.
    parts.push({ name, from, to: from + 12 + bytes.readUInt32BE(from) });
  }
  return parts;
}

function webpParts(bytes: Buffer): Part[] {
  const parts: Part[] = [];
  for (let from = 12; from + 8 <= bytes.length; from = parts.at(-1)?.to ?? bytes.length) {
    // Chunks are padded to an even size, so a length of 5 takes 8 + 5 + 1 bytes.
    const length = bytes.readUInt32LE(from + 4);
    parts.push({
      name: bytes.toString('latin1', from, from + 4),
      from,
      to: from + 8 + length + (length % 2),
    });
  }
  return parts;
}

const keep = (bytes: Buffer, head: number, parts: Part[], telltales: string[]) =>
  Buffer.concat([
    bytes.subarray(0, head),
    ...parts.filter(({ name }) => !telltales.includes(name)).map(({ from, to }) => bytes.subarray(from, to)),
  ]);

function cleanWebp(bytes: Buffer): Buffer {
  const kept = keep(bytes, 12, webpParts(bytes), WEBP_TELLTALES);
  // The size field leaves out the first eight bytes and must shrink with the dropped chunks.
  kept.writeUInt32LE(kept.length - 8, 4);
  if (kept.toString('latin1', 12, 16) === 'VP8X') kept[20] = (kept[20] ?? 0) & ~WEBP_TELLTALE_FLAGS;
  return kept;
}

/** The picture as it may be shown to everybody. */
export function withoutMetadata({ type, bytes }: Picture): Picture {
  const buffer = Buffer.from(bytes);
  if (type === 'image/webp') return { type, bytes: cleanWebp(buffer) };
  const isPng = type === 'image/png';
  const kept = isPng
    ? keep(buffer, 8, pngParts(buffer), PNG_TELLTALES)
    : keep(buffer, 2, jpegParts(buffer), JPEG_TELLTALES);
  return { type, bytes: kept };
}
