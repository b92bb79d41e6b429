import { parseTypedNumber } from '@/lib/numbers';
import type { BodyValues as MappedValues } from '@/ui/bodyMap/bodyMap';
import type { BodyValueName, BodyValues } from '../clients/records/wardProgress';

/** In the order of all forms and lines. */
export const measurementFields = [
  { field: 'weight_kg', label: 'Вес, кг' },
  { field: 'waist_cm', label: 'Талия, см' },
  { field: 'neck_cm', label: 'Шея, см' },
  { field: 'hip_cm', label: 'Бёдра, см' },
  { field: 'chest_cm', label: 'Грудь, см' },
  { field: 'biceps_cm', label: 'Бицепс, см' },
] as const satisfies { field: BodyValueName; label: string }[];

/** As typed, or as the fields show a known value. */
export type TypedValues = Record<BodyValueName, string>;

const mapFields = <Value>(valueOf: (field: BodyValueName) => Value) =>
  Object.fromEntries(measurementFields.map(({ field }) => [field, valueOf(field)])) as Record<
    BodyValueName,
    Value
  >;

export const NOTHING_TYPED: TypedValues = mapFields(() => '');

export const typedValuesOf = (values: BodyValues | undefined): TypedValues =>
  mapFields((field) => String(values?.[field] ?? ''));

/** Newest first. Whoever has only weighed themselves today keeps their girths. */
export const latestValues = (entries: readonly BodyValues[]): BodyValues =>
  mapFields((field) => entries.find((entry) => entry[field] !== null)?.[field] ?? null);

/** A blank field gives null, and one that holds no number NaN. */
export const parseValues = (typed: TypedValues): BodyValues =>
  mapFields((field) => (typed[field].trim() ? (parseTypedNumber(typed[field]) ?? NaN) : null));

export const mappedValues = (values: BodyValues | TypedValues): MappedValues => ({
  neck: values.neck_cm,
  biceps: values.biceps_cm,
  chest: values.chest_cm,
  waist: values.waist_cm,
  hips: values.hip_cm,
});

/** "Вес, кг: 82.5 · Талия, см: 87", without what was not measured. */
export const valuesText = (values: BodyValues) =>
  measurementFields
    .filter(({ field }) => values[field] !== null)
    .map(({ field, label }) => `${label}: ${values[field]}`)
    .join(' · ');

/** "07.03.2026"; the service's days are dates, and are shown as they come. */
export const dayText = (ymd: string) => ymd.split('-').reverse().join('.');
