import { type JsonRequest, requestJson } from '@/lib/api/requestJson';
import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { getFullProfile } from '@/lib/profile/profileStore';
import { firstTextAt, type JsonRecord, readText } from '@/lib/read';
import { photos } from '@/platform/photos';
import type { BodyField } from '../records/bodyFields';

/** The addresses of two picked photos. */
export interface BodyPhotos {
  front: string;
  side: string;
}

/** The form's text fields, in the order in which they are sent. */
export type PhotoAnalysisUpload = Record<string, string>;

/** As measured, or as the profile holds it. */
type MeasuredBody = Record<BodyField, number | string>;

/** The service estimates the body fat from the photos together with what the profile and the tape say. */
export const photoAnalysisUpload = (
  userId: string,
  profile: ProfileV2,
  body: MeasuredBody,
  otherGoal = '',
): PhotoAnalysisUpload => ({
  ...measuredBody(userId, profile, body),
  goals: profile.goal.goal || otherGoal,
  experience: profile.goal.experience || '',
  allergies: profile.dietary.allergies.join(','),
  equipment: profile.goal.equipment || '',
  training_days_pref: readText(profile.goal.training_days_pref),
  ...photoConsent(profile),
});

/** No more than the analysis needs. */
export const briefAnalysisUpload = (
  userId: string,
  profile: ProfileV2,
  body: MeasuredBody,
): PhotoAnalysisUpload => ({ ...measuredBody(userId, profile, body), ...photoConsent(profile) });

const measuredBody = (userId: string, { basic }: ProfileV2, body: MeasuredBody) => ({
  user_id: userId,
  gender: basic.gender === 'М' ? 'male' : 'female',
  age: String(basic.age),
  height: String(basic.height),
  weight: String(body.weight_kg),
  chest_circumference: String(body.chest_cm),
  waist_circumference: String(body.waist_cm),
  hip_circumference: String(body.hip_cm),
  neck_circumference: String(body.neck_cm),
  biceps_circumference: String(body.biceps_cm),
});

const photoConsent = ({ consent }: ProfileV2) => ({
  allow_raw_photos: String(consent.allowRawPhotos === true),
  allow_dataset_use: String(consent.allowDatasetUse === true),
});

/** The one way in which body photos leave the phone. Unless `refusal` words it, a refusal says what its body says. */
export async function sendPhotoAnalysis(
  upload: PhotoAnalysisUpload,
  { front, side }: BodyPhotos,
  request: Omit<JsonRequest, 'body'>,
): Promise<JsonRecord> {
  const form = new FormData();
  for (const [name, value] of Object.entries(upload)) form.append(name, value);
  await photos.attach(form, 'front_photo', front, 'front.jpg');
  await photos.attach(form, 'side_photo', side, 'side.jpg');
  return requestJson('/upload-photos/', { refusal: ({ text }) => text, ...request, body: form });
}

/** What a weekly report says of its photos. Empty texts where the service said nothing. */
export interface PhotoReferences {
  runId: string;
  date: string;
  frontUrl: string;
  sideUrl: string;
}

interface WeeklyPhotos {
  userId: string;
  /** As typed into the report, the weight too. */
  body: MeasuredBody;
  photos: BodyPhotos;
  /** The goal that the progress tab knows, for a profile without one. */
  goal: string;
  todayYmd: string;
}

/** One step of saving a weekly report. Its failures are worded for the member: see `refusalText`. */
export async function uploadWeeklyPhotos(report: WeeklyPhotos): Promise<PhotoReferences> {
  const { userId, body, goal, todayYmd } = report;
  const profile = await getFullProfile();
  const { gender, age, height } = profile.basic;
  if (!gender || !age || !height) throw new Error('В профиле должны быть заполнены пол, возраст и рост.');

  const reply = await sendPhotoAnalysis(photoAnalysisUpload(userId, profile, body, goal), report.photos, {
    userId,
    refusal: ({ text, status }) => text || `photo HTTP ${status}`,
  });
  return {
    runId: firstTextAt(reply, 'run_id', 'info.run_id', 'debug.run_id'),
    date: (firstTextAt(reply, 'date', 'info.date') || todayYmd).slice(0, 10),
    frontUrl: firstTextAt(reply, 'photos.front_processed'),
    sideUrl: firstTextAt(reply, 'photos.side_processed'),
  };
}
