import { randomBytes } from 'node:crypto';
import { memberPart, type Member } from '../member';
import type { World } from '../world';

export interface Picture {
  type: string;
  bytes: Uint8Array;
}

export const PHOTO_PATH = '/body-photos/';

/** By the last part of their addresses. They are held by the account, so they go with it. */
const picturesOf = memberPart('bodyPhotos', () => new Map<string, Picture>());

const FORMATS: [type: string, offset: number, signature: string][] = [
  ['image/jpeg', 0, '\xff\xd8\xff'],
  ['image/png', 0, '\x89PNG\r\n\x1a\n'],
  ['image/webp', 8, 'WEBP'],
];

/** Goes by the bytes, whatever the sender declares. Null for what no phone could show. */
export function readPicture(bytes: Uint8Array): Picture | null {
  const text = Buffer.from(bytes.subarray(0, 16)).toString('latin1');
  const [type] = FORMATS.find(([, offset, signature]) => text.startsWith(signature, offset)) ?? [];
  return type ? { type, bytes } : null;
}

/** Pictures are loaded without a token: whoever has the address sees them, so it must not follow from the seed. */
export function keepPicture(member: Member, picture: Picture): string {
  const name = randomBytes(16).toString('hex');
  picturesOf(member).set(name, picture);
  return PHOTO_PATH + name;
}

export function findPicture(world: World, name: string): Picture | undefined {
  for (const member of world.members.values()) {
    const picture = picturesOf(member).get(name);
    if (picture) return picture;
  }
  return undefined;
}
