import { z } from 'zod';
import { Answer, refusal } from '../../frame/answer';
import { revision, text, ymd } from '../../frame/fields';
import { route, type Area } from '../../frame/route';
import { accessWith, refuseStale } from '../../world/coaching/access';
import { consentOf, linkInForce, newRevision } from '../../world/coaching/links';
import {
  bodyHistory,
  measurementsOf,
  nextReportDay,
  saveWeeklyReport,
  strengthHistory,
  VIEWS,
  weeklyReportsPayload,
} from '../../world/coaching/measurements';
import type { Member } from '../../world/member';
import { findPicture } from '../../world/progress/bodyPhotos';
import { photoRunsOf } from '../../world/progress/photoRuns';
import { applyOnce, coachingRoutes, requestId, typedNumber } from './coachingRoutes';

const valuesOf = <Value extends z.ZodType>(value: Value) =>
  z.strictObject({
    weight_kg: value,
    waist_cm: value,
    neck_cm: value,
    hip_cm: value,
    chest_cm: value,
    biceps_cm: value,
  });

const invalid = () => refusal(422, 'coaching_measurement_invalid');
const isMeasured = (value: number) => value > 0 && value < 1000;

/** Whether a trainer may see the photos; without a trainer there is nothing to grant. */
const arePhotosGranted = (member: Member) =>
  !linkInForce(member) || consentOf(member).scopes.includes('photos.read');

const readProgress = route(
  'GET /coaching/workspace/progress',
  { query: { ward_id: text } },
  ({ member, world, query }) => {
    const { ward, may } = accessWith(member, query.ward_id, 'measurements.read');
    return {
      items: bodyHistory(ward),
      reports: weeklyReportsPayload(ward, may('photos.read')),
      photos_allowed: arePhotosGranted(ward),
      strength: may('training.read') ? strengthHistory(ward) : [],
      next_report_day: nextReportDay(ward),
      today: world.clock.today(),
    };
  },
);

const saveMeasurement = route(
  'POST /coaching/workspace/measurements',
  {
    body: z.strictObject({
      request_id: requestId,
      measurement_day: ymd,
      base_revision: revision,
      values: valuesOf(typedNumber),
    }),
  },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      const { measurement_day: day, values } = body;
      refuseStale(body.base_revision, measurementsOf(member).get(day)?.revision ?? 0);
      const measured = Object.values(values).filter((value) => value !== null);
      if (measured.length === 0 || !measured.every(isMeasured)) throw invalid();
      const measurement = { day, revision: newRevision(member), values };
      measurementsOf(member).set(day, measurement);
      return { revision: measurement.revision, replayed: false };
    }),
);

const weeklySchema = z.union([
  z.strictObject({ request_id: requestId, values: valuesOf(z.number()) }),
  z.strictObject({ request_id: requestId, photo_date: ymd, photo_run_id: text }),
]);

function reportedBody(member: Member, sent: z.output<typeof weeklySchema>) {
  if ('values' in sent) {
    if (!Object.values(sent.values).every(isMeasured)) throw invalid();
    return { body: sent.values, photoRun: null };
  }
  const run = photoRunsOf(member).find(({ id }) => id === sent.photo_run_id);
  if (run?.day !== sent.photo_date) throw refusal(422, 'coaching_photo_run_unknown');
  return { body: run.body, photoRun: { id: run.id, day: run.day } };
}

const saveReport = route(
  'POST /coaching/workspace/weekly-report',
  { body: weeklySchema },
  ({ member, world, body }) =>
    applyOnce(member, body, () => {
      if (nextReportDay(member) > world.clock.today()) throw refusal(409, 'coaching_weekly_report_not_due');
      const { height, age, weight } = member.profile?.basic ?? {};
      if (!height || !age || !weight) throw refusal(422, 'coaching_profile_incomplete');
      saveWeeklyReport(member, reportedBody(member, body));
      return { next_report_day: nextReportDay(member) };
    }),
);

const showPhoto = route(
  'GET /coaching/workspace/progress/photo',
  { query: { ward_id: text, run_id: text, view: z.enum(VIEWS) } },
  ({ member, world, query }) => {
    const { ward } = accessWith(member, query.ward_id, 'photos.read');
    const address = photoRunsOf(ward).find(({ id }) => id === query.run_id)?.[query.view];
    const picture = address && findPicture(world, address.split('/').at(-1) ?? '');
    if (!picture) throw refusal(404, 'coaching_photo_not_found');
    return new Answer(200, picture.bytes, { 'Content-Type': picture.type });
  },
);

export const coachingProgressArea: Area = {
  routes: coachingRoutes([readProgress, saveMeasurement, saveReport, showPhoto]),
};
