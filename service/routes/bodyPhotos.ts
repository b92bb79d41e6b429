/*
 * Takes a member's figures and two photos, estimates body fat from them and gives back the photos
 * and the newest analysis. An upload passes the form's contract, then the checks whose refusals
 * the member reads, and only then becomes a run in the member's list. The texts and the margin are
 * worked out from the run when an answer is built and are not stored with it. Photos are kept
 * apart from the run, which holds only what keepPicture returned for them.
 */
import { z } from 'zod';
import { roundTo } from '@/lib/numbers';
import { Answer, Refusal, refusal } from '../frame/answer';
import { text } from '../frame/fields';
import { SentFile } from '../frame/form';
import { openRoute, route, type Area } from '../frame/route';
import {
  findPicture,
  keepPicture,
  PHOTO_PATH,
  readPicture,
  type Picture,
} from '../world/progress/bodyPhotos';
import type { Body } from '../world/progress/bodyTrend';
import {
  bodyFatPercent,
  isImplausible,
  newestRun,
  photoRunsOf,
  type PhotoRun,
} from '../world/progress/photoRuns';

/**
 * Exactly 15,728,640 bytes still pass; one more is refused.
 */
const MOST_BYTES = 15 * 1024 * 1024;

/**
 * Form fields arrive as text, so these are the words and not booleans.
 */
const flag = z.enum(['true', 'false']).optional();
/**
 * A text sent in a photo's place breaks the contract, before the handler runs.
 */
const file = z.instanceof(SentFile);

/** Figures may be anything: one plain form sends them as typed, and the refusal is for the member to read. */
const uploadSchema = z.strictObject({
  user_id: text,
  gender: z.string(),
  age: z.string(),
  height: z.string(),
  weight: z.string(),
  chest_circumference: z.string(),
  waist_circumference: z.string(),
  hip_circumference: z.string(),
  neck_circumference: z.string(),
  biceps_circumference: z.string(),
  allow_raw_photos: flag,
  allow_dataset_use: flag,
  goals: z.string().optional(),
  experience: z.string().optional(),
  equipment: z.string().optional(),
  training_days_pref: z.string().optional(),
  allergies: z.string().optional(),
  activity_level: z.string().optional(),
  front_photo: file,
  side_photo: file,
});

type Upload = z.output<typeof uploadSchema>;

/** Shown to the member whole, so it is a sentence and no record. */
const plainRefusal = (status: number, sentence: string) => new Refusal(new Answer(status, sentence));

/**
 * Field, its title for the refusal, and the least and greatest value, both allowed. The order
 * decides which of several bad figures the member hears about first.
 */
const FIGURES = [
  ['age', 'возраст', 10, 110],
  ['height', 'рост', 100, 250],
  ['weight', 'вес', 25, 400],
  ['chest_circumference', 'обхват груди', 40, 250],
  ['waist_circumference', 'обхват талии', 40, 250],
  ['hip_circumference', 'обхват бёдер', 40, 250],
  ['neck_circumference', 'обхват шеи', 15, 90],
  ['biceps_circumference', 'обхват бицепса', 10, 90],
] as const;

type Figures = Record<(typeof FIGURES)[number][0], number>;

/**
 * Turns the typed figures into numbers and stops at the first one out of range, so the member gets
 * one sentence at a time.
 */
function readFigures(upload: Upload): Figures {
  if (!['male', 'female'].includes(upload.gender)) throw plainRefusal(422, 'Проверь пол в профиле.');
  const figures = FIGURES.map(([name, title, least, most]) => {
    // An empty field becomes NaN here, and so does a text such as '70,5'. Comparisons with NaN are
    // false, so the negated range below refuses it; asking for "too small or too big" would let it
    // through.
    const value = Number(upload[name] || NaN);
    if (!(value >= least && value <= most)) throw plainRefusal(422, `Проверь ${title}.`);
    return [name, value];
  });
  return Object.fromEntries(figures) as Figures;
}

/**
 * The size is judged before the bytes are read as a picture, and the two failures have their own
 * statuses: 413 and 422.
 */
function acceptPicture({ bytes }: SentFile): Picture {
  if (bytes.length > MOST_BYTES) throw plainRefusal(413, 'Фото слишком большое. Выбери снимок до 15 МБ.');
  const picture = readPicture(bytes);
  if (!picture) throw plainRefusal(422, 'Фото не читается. Выбери снимок в формате JPG или PNG.');
  return picture;
}

/**
 * Women are measured on the same scale moved by 8 points: 30 percent counts as 22 and is within
 * the norm, while for a man it is above it. A value on a border belongs to the higher group, so 18
 * is no longer 'спортивная форма'.
 */
function stateOf(percent: number, isMale: boolean): string {
  const shifted = isMale ? percent : percent - 8;
  if (shifted < 8) return 'жира очень мало';
  if (shifted < 18) return 'спортивная форма';
  return shifted < 25 ? 'в пределах нормы' : 'жира больше нормы';
}

/**
 * Builds the analysis from the run alone. For 20 percent the range is 18.5 to 21.5 with confidence
 * 0.8; if the figures are implausible it widens to 16 to 24 with 0.4. The fields left undefined
 * for a plausible run drop out of the JSON.
 */
function estimate(run: PhotoRun) {
  const percent = bodyFatPercent(run);
  const isDoubtful = isImplausible(run);
  const margin = isDoubtful ? 4 : 1.5;
  return {
    run_id: run.id,
    date: run.day,
    bodyfat_range: { low: roundTo(percent - margin, 1), high: roundTo(percent + margin, 1) },
    display_bodyfat_percent: percent,
    confidence: isDoubtful ? 0.4 : 0.8,
    state: stateOf(percent, run.isMale),
    recommendation: recommendationFor(run),
    quality_warnings: isDoubtful ? ['Вес и обхват талии не сходятся: проверь замеры.'] : undefined,
    calibration_recommended: isDoubtful || undefined,
  };
}

/**
 * Shared by the upload's answer and the later read, so both give the same advice for the same run.
 */
const recommendationFor = (run: PhotoRun) =>
  isImplausible(run)
    ? 'Сними мерки ещё раз и повтори анализ.'
    : 'Повтори снимки через две недели при том же свете: так перемены видны лучше всего.';

/**
 * Height is not part of the body; the run keeps it separately. Age is checked on upload but goes
 * into neither.
 */
const bodyOf = (figures: Figures): Body => ({
  weight_kg: figures.weight,
  waist_cm: figures.waist_circumference,
  neck_cm: figures.neck_circumference,
  hip_cm: figures.hip_circumference,
  chest_cm: figures.chest_circumference,
  biceps_cm: figures.biceps_circumference,
});

const upload = route(
  'POST /upload-photos/',
  { headers: { 'content-type': z.string().startsWith('multipart/form-data') }, body: uploadSchema },
  ({ member, world, body }) => {
    const figures = readFigures(body);
    // Both photos are accepted before either is kept, so a bad side photo does not leave a stored
    // front one behind.
    const [front, side] = [acceptPicture(body.front_photo), acceptPicture(body.side_photo)];
    const run: PhotoRun = {
      id: world.newId('run_'),
      day: world.clock.today(),
      isMale: body.gender === 'male',
      heightCm: figures.height,
      body: bodyOf(figures),
      front: keepPicture(member, front),
      side: keepPicture(member, side),
    };
    photoRunsOf(member).push(run);
    return {
      run_id: run.id,
      date: run.day,
      photos: { front_processed: run.front, side_processed: run.side },
      info: estimate(run),
    };
  },
);

/**
 * An Answer is needed because a plain object would go out as JSON, while this reply is raw bytes
 * with the picture's own type.
 */
const show = openRoute(`GET ${PHOTO_PATH}:name`, { params: { name: text } }, ({ world, params }) => {
  const picture = findPicture(world, params.name);
  if (!picture) throw refusal(404, 'photo_not_found');
  return new Answer(200, picture.bytes, { 'Content-Type': picture.type });
});

/**
 * The path's user_id is not used here: the route has already refused an id other than the token's
 * user. A member without runs gets 404.
 */
const readLast = route('GET /user/:user_id/last', { params: { user_id: text } }, ({ member }) => {
  const run = newestRun(member);
  if (!run) throw refusal(404, 'photo_analysis_not_found');
  const { body } = run;
  return {
    info: {
      date: run.day,
      height: run.heightCm,
      weight: body.weight_kg,
      chest_circumference: body.chest_cm,
      waist_circumference: body.waist_cm,
      hip_circumference: body.hip_cm,
      neck_circumference: body.neck_cm,
      biceps_circumference: body.biceps_cm,
      recommendation: recommendationFor(run),
    },
    front_photo: run.front,
    side_photo: run.side,
  };
});

export const bodyPhotosArea: Area = { routes: [upload, show, readLast] };
