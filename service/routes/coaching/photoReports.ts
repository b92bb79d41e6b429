import { z } from 'zod';
import { Answer, refusal } from '../../frame/answer';
import { text, wholeText } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { accessWith } from '../../world/coaching/access';
import { consentOf, linkInForce, linksOfTrainer } from '../../world/coaching/links';
import { addPhoto, canAppend, photoReportsOf } from '../../world/coaching/photoReports';
import type { Member } from '../../world/member';
import { sendPush } from '../../world/pushes';
import { notifyInApp } from '../inAppNotices';
import { applyOnce, coachingRoutes, requestId } from './coachingRoutes';

const PAGE = 20;

function tellTrainer(member: Member, isNew: boolean) {
  const trainer = consentOf(member).scopes.includes('photos.read') && linkInForce(member)?.trainer;
  if (!trainer) return;
  const eventType = isNew ? 'coaching.photo.created' : 'coaching.photo.appended';
  const payload = { ward_id: member.userId };
  const title = isNew ? 'Новый фотоотчёт подопечного' : 'Новое фото в отчёте подопечного';
  sendPush(trainer, eventType, payload);
  notifyInApp(trainer, { title, event_type: eventType, payload });
}

const listReports = route(
  'GET /coaching/workspace/photo-reports',
  { query: { ward_id: text, offset: wholeText(0, 10_000) } },
  ({ member, query: { ward_id: wardId, offset } }) => {
    const { ward, isOwn } = accessWith(member, wardId, 'photos.read');
    const reports = photoReportsOf(ward);
    return {
      can_create: isOwn,
      has_more: offset + PAGE < reports.length,
      items: reports.slice(offset, offset + PAGE).map((report) => ({
        report_id: report.id,
        created_at: report.createdAt,
        can_append: isOwn && canAppend(report),
        photos: report.photos.map(({ id }) => ({ photo_id: id })),
      })),
    };
  },
);

const upload = route(
  'POST /coaching/workspace/photo-reports',
  {
    body: z.strictObject({ request_id: requestId, report_id: text, image_base64: z.string().max(4_000_000) }),
  },
  ({ member, body }) =>
    applyOnce(member, body, () => {
      tellTrainer(member, addPhoto(member, body.report_id, body.image_base64).isNew);
      return { report_id: body.report_id };
    }),
);

/** The path names no ward, so the photo is looked for among the caller's own and their wards'. */
const showPhoto = route(
  'GET /coaching/workspace/photo-reports/image/:photo_id',
  { params: { photo_id: text } },
  ({ member, params }) => {
    const owners = [member, ...linksOfTrainer(member).map(({ ward }) => ward)];
    const photoOf = (owner: Member) =>
      photoReportsOf(owner)
        .flatMap(({ photos }) => photos)
        .find(({ id }) => id === params.photo_id);
    const owner = owners.find(photoOf);
    if (!owner) throw refusal(404, 'coaching_photo_not_found');
    const photo = photoOf(accessWith(member, owner.userId, 'photos.read').ward);
    return new Answer(200, photo?.bytes, { 'Content-Type': photo?.type ?? '' });
  },
);

export const coachingPhotoReportsArea: Area = { routes: coachingRoutes([listReports, upload, showPhoto]) };
