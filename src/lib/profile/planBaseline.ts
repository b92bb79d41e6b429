import { readRecord } from '../read';
import {
  BODY_MEASUREMENT_KEYS,
  recordOf,
  toNum,
  type BodyMeasurementKey,
  type ProfileV2,
} from './profileRecord';

export interface PlanBaselineMeasurementStatus {
  planLocked: boolean;
  complete: boolean;
  missing: BodyMeasurementKey[];
  lockedFields: Record<BodyMeasurementKey, boolean>;
  values: Record<BodyMeasurementKey, number | undefined>;
}

export function positiveBodyMeasurement(value: unknown): number | undefined {
  const number = toNum(value);
  return number !== undefined && number > 0 ? number : undefined;
}

/** Progress is measured against the start of the plan, so a started plan freezes the measurements it has. */
export function getPlanBaselineMeasurementStatus(profile: ProfileV2 | null): PlanBaselineMeasurementStatus {
  const state = readRecord(profile?.plan_baseline_state);
  const frozen = readRecord(readRecord(state.baseline).measurements);
  const baseline = recordOf(BODY_MEASUREMENT_KEYS, (key) => positiveBodyMeasurement(frozen[key]));
  const missing = BODY_MEASUREMENT_KEYS.filter((key) => baseline[key] === undefined);
  const planLocked = state.locked === true;
  const complete =
    planLocked &&
    (typeof state.measurements_complete === 'boolean' ? state.measurements_complete : missing.length === 0);

  return {
    planLocked,
    complete,
    missing: complete ? [] : missing,
    lockedFields: recordOf(BODY_MEASUREMENT_KEYS, (key) => planLocked && baseline[key] !== undefined),
    values: recordOf(
      BODY_MEASUREMENT_KEYS,
      (key) => baseline[key] ?? positiveBodyMeasurement(profile?.measurements[key]),
    ),
  };
}
