/*
 * Keeps a ward's photo reports and adds pictures to them within limits on size, on photos in a
 * report and on photos in a day. addPhoto works on the very array that photoReportsOf returns, and
 * changes it only after the limits and the picture have passed. A refusal therefore leaves the
 * reports as they were.
 */
import { addDays, localDayAt } from '@/lib/localDay';
import { refusal } from '../../frame/answer';
import { memberPart, type Member } from '../member';
import { readPicture, type Picture } from '../progress/bodyPhotos';
import { silhouette } from '../progress/silhouette';

interface Photo extends Picture {
  id: string;
  takenAt: string;
}

interface PhotoReport {
  id: string;
  createdAt: string;
  photos: Photo[];
}

const MOST_BYTES = 3 * 1024 * 1024;
const MOST_IN_REPORT = 12;
const MOST_A_DAY = 20;

/** Newest first. They can be seen with the member's token or the trainer's alone. */
export const photoReportsOf = memberPart('coachingPhotoReports', (member): PhotoReport[] => {
  if (member.role !== 'ward') return [];
  return [5, 13].map((daysAgo) => {
    const createdAt = `${addDays(member.world.firstDay, -daysAgo)}T07:40:00.000Z`;
    const photos = (['front', 'side'] as const).map((view) => ({
      id: `photo_${daysAgo}_${view}`,
      takenAt: createdAt,
      type: 'image/png',
      bytes: silhouette(view),
    }));
    return { id: `photos_${daysAgo}`, createdAt, photos };
  });
});

export const canAppend = ({ photos }: PhotoReport) => photos.length < MOST_IN_REPORT;

function readImage(base64: string): Picture {
  const bytes = new Uint8Array(Buffer.from(base64, 'base64'));
  // Base64 decoding skips stray characters instead of failing, so a damaged upload only shows up
  // here. Too many bytes and an unreadable picture end in the same 422.
  const picture = bytes.length <= MOST_BYTES && readPicture(bytes);
  if (!picture) throw refusal(422, 'coaching_photo_invalid');
  return picture;
}

/** An id not seen before begins a report. */
export function addPhoto(member: Member, reportId: string, imageBase64: string) {
  const { clock, newId } = member.world;
  const reports = photoReportsOf(member);
  const existing = reports.find(({ id }) => id === reportId);
  const isOfToday = ({ takenAt }: Photo) => localDayAt(Date.parse(takenAt)) === clock.today();
  // Counts across all reports: 12 photos in one and 8 in another use up the 20 of a local day.
  const takenToday = reports.flatMap(({ photos }) => photos).filter(isOfToday).length;
  if (takenToday >= MOST_A_DAY || (existing && !canAppend(existing))) {
    throw refusal(409, 'coaching_photo_limit');
  }
  const photo = { ...readImage(imageBase64), id: newId('photo_'), takenAt: clock.iso() };
  const report = existing ?? { id: reportId, createdAt: clock.iso(), photos: [] };
  report.photos.push(photo);
  // Put in front to keep the list newest first.
  if (!existing) reports.unshift(report);
  return { isNew: !existing };
}
