/*
 * Takes a member's base64 picture into the directory's uploads and returns its new id. The daily
 * limit is checked before the picture is decoded, and storing comes last, so a refused upload
 * neither leaves an entry nor uses up the limit.
 */
import { refusal } from '../../../frame/answer';
import type { Member } from '../../member';
import { readPicture } from '../../progress/bodyPhotos';
import { uploadsOf } from './directory';
import { withoutMetadata } from './withoutMetadata';

const MOST_A_DAY = 20;

/** Whatever cannot be read to its end is no image either. */
function readPublicPicture(bytes: Uint8Array) {
  try {
    const picture = readPicture(bytes);
    return picture && withoutMetadata(picture);
  } catch {
    return null;
  }
}

export function addUpload(member: Member, imageBase64: string): string {
  const { clock, newId } = member.world;
  const uploads = uploadsOf(member.world);
  const isOfToday = (each: { ownerId: string; takenOn: string }) =>
    each.ownerId === member.userId && each.takenOn === clock.today();
  if ([...uploads.values()].filter(isOfToday).length >= MOST_A_DAY) {
    throw refusal(429, 'coaching_photo_daily_limit');
  }
  // Node's base64 decoder skips characters it does not know instead of throwing, so bad text shows
  // up only as an unreadable picture.
  const picture = readPublicPicture(new Uint8Array(Buffer.from(imageBase64, 'base64')));
  if (!picture) throw refusal(422, 'coaching_photo_invalid');
  const id = newId('media_');
  uploads.set(id, { ...picture, ownerId: member.userId, takenOn: clock.today() });
  return id;
}
