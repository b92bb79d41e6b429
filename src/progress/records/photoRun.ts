import { firstPresentAt, firstTextAt, type JsonRecord, readLenientNumber, readTexts } from '@/lib/read';
import { type BodyFields, bodyFieldsBy } from './bodyFields';

/** One photo analysis: what was measured with it, and the body fat that it saw. */
export interface PhotoRun extends BodyFields {
  day: string;
  run_id: string;
  /** In percent, however doubtful: see `trustedBodyfatFromRun`. */
  bodyfat: number | null;
  quality_flags: string[];
  bmi: number | null;
  waist_to_height: number | null;
  front_photo: string;
  side_photo: string;
}

const NAMES_IN_INFO = {
  weight_kg: 'weight',
  waist_cm: 'waist_circumference',
  neck_cm: 'neck_circumference',
  hip_cm: 'hip_circumference',
  chest_cm: 'chest_circumference',
  biceps_cm: 'biceps_circumference',
};

const FEATURES = 'info.tabular_features.features_used';

/** Older runs have their figures in an `info` of its own. */
export function readPhotoRun(run: JsonRecord): PhotoRun {
  const number = (...paths: string[]) => readLenientNumber(firstPresentAt(run, paths));
  return {
    day: firstTextAt(run, 'day', 'date', 'info.date').slice(0, 10),
    run_id: firstTextAt(run, 'run_id', 'info.run_id'),
    ...bodyFieldsBy((field) => number(`info.${NAMES_IN_INFO[field]}`, field)),
    bodyfat: number('analysis.bodyfat_final', 'analysis.bodyfat_tabular', 'bodyfat_final'),
    quality_flags: readTexts(
      firstPresentAt(run, ['analysis.quality_guard.flags', 'info.quality_guard.flags']),
    ),
    bmi: number(`${FEATURES}.BMI`),
    waist_to_height: number(`${FEATURES}.waist_to_height`),
    front_photo: firstTextAt(run, 'front_photo', 'info.front_photo'),
    side_photo: firstTextAt(run, 'side_photo', 'info.side_photo'),
  };
}
