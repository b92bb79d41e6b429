import type { ProfileV2 } from '@/lib/profile/profileRecord';
import { firstPresentAt, readLenientNumber, readPath, readRecord, readText } from '@/lib/read';
import type { MeasurementRow } from './bodyHistory';
import { BODY_FIELDS, type BodyField, type BodyFields, bodyFieldsBy } from './records/bodyFields';
import type { ProgressCheckin } from './records/progressCheckin';

/** The report's six fields as texts, for typing. */
export type MeasurementDraft = Record<BodyField, string>;

const PROFILE_NAMES: Record<BodyField, string> = {
  weight_kg: 'weight',
  waist_cm: 'waist',
  neck_cm: 'neck',
  hip_cm: 'hips',
  chest_cm: 'chest',
  biceps_cm: 'biceps',
};

/** Null and 0 leave the field empty. */
const measurementText = (value: unknown) => {
  const number = readLenientNumber(value) ?? 0;
  return number > 0 ? String(number) : '';
};

export function measurementDraftOf(measured: unknown): MeasurementDraft {
  const fields = readRecord(measured);
  return Object.fromEntries(
    BODY_FIELDS.map((field) => [field, measurementText(fields[field])]),
  ) as MeasurementDraft;
}

/** Where the plan's cycle began, as the profile knows it; what is missing there stands as the profile has it now. */
export function profileBaseline(profile: ProfileV2 | null): MeasurementRow & BodyFields {
  const state = readPath(profile, 'plan_baseline_state');
  return {
    date: readText(firstPresentAt(state, ['baseline.plan_start_ymd', 'plan_start_ymd'])).slice(0, 10),
    ...bodyFieldsBy((field) => {
      const name = PROFILE_NAMES[field];
      return (
        readLenientNumber(firstPresentAt(state, [`baseline.${field}`, `baseline.measurements.${name}`])) ??
        readLenientNumber(firstPresentAt(profile, [`basic.${name}`, `measurements.${name}`, name]))
      );
    }),
  };
}

/** The newest weekly report that measured anything; the form for the profile's own measurements doesn't count. */
export function lastMeasuredReport(checkins: readonly ProgressCheckin[]): ProgressCheckin | undefined {
  const momentOf = ({ date, ts }: ProgressCheckin) => `${date}|${ts}`;
  return checkins
    .filter(({ kind, source }) => kind === 'weekly' && source !== 'body_input_screen')
    .filter((report) => BODY_FIELDS.some((field) => measurementText(report[field])))
    .sort((a, b) => momentOf(b).localeCompare(momentOf(a)))[0];
}
