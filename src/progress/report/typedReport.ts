import { DAY_MS } from '@/lib/clock';
import { isRecord, readList, readText, readWholeNumber } from '@/lib/read';
import { createTypedForm } from '@/lib/typedForm';
import type { MeasurementDraft } from '../measurementDraft';
import { BODY_FIELDS } from '../records/bodyFields';

interface TypedReport {
  /** The last day of the week that the report is for. */
  weekEndYmd: string;
  /** Null where nothing was touched. */
  measurements: MeasurementDraft | null;
  trainingDays: number[] | null;
}

/** Between the scales and the tape the phone may close the app, the more so when the gallery is open. */
export const typedReport = createTypedForm<TypedReport>('typedReport', {
  version: 1,
  maxChars: 2000,
  maxAgeMs: 21 * DAY_MS,
  decode: ({ weekEndYmd, measurements, trainingDays }) => ({
    weekEndYmd: readText(weekEndYmd),
    measurements: isRecord(measurements)
      ? (Object.fromEntries(
          BODY_FIELDS.map((field) => [field, readText(measurements[field])]),
        ) as MeasurementDraft)
      : null,
    trainingDays: Array.isArray(trainingDays)
      ? readList(trainingDays)
          .map(readWholeNumber)
          .filter((day) => day !== null)
      : null,
  }),
});
