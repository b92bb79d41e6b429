import { readLenientNumber, readRecord } from '@/lib/read';

export const BODY_FIELDS = ['weight_kg', 'waist_cm', 'neck_cm', 'hip_cm', 'chest_cm', 'biceps_cm'] as const;

export type BodyField = (typeof BODY_FIELDS)[number];

/** What the scales and the tape say, or a change of it. Null is unknown, never 0. */
export type BodyFields = Record<BodyField, number | null>;

export function bodyFieldsBy(valueOf: (field: BodyField) => number | null): BodyFields {
  return Object.fromEntries(BODY_FIELDS.map((field) => [field, valueOf(field)])) as BodyFields;
}

export function readBodyFields(value: unknown): BodyFields {
  const record = readRecord(value);
  return bodyFieldsBy((field) => readLenientNumber(record[field]));
}
