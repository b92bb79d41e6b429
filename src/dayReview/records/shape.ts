import { isFigure, isRecord, readLenientNumber, readRecord, readRecords } from '@/lib/read';

type Reader<Value> = (value: unknown) => Value;
type Fields<Readers extends Record<string, Reader<unknown>>> = {
  [Name in keyof Readers]: ReturnType<Readers[Name]>;
};

/** Reads each field on its own, so that a wrong one leaves its neighbours alone. Always gives a record. */
export function record<Readers extends Record<string, Reader<unknown>>>(readers: Readers) {
  return (value: unknown): Fields<Readers> => {
    const source = readRecord(value);
    return Object.fromEntries(
      Object.entries(readers).map(([name, read]) => [name, read(source[name])]),
    ) as Fields<Readers>;
  };
}

/** Null where there is no record. */
export const optional =
  <Value>(read: Reader<Value>): Reader<Value | null> =>
  (value) =>
    isRecord(value) ? read(value) : null;

/** The records of a list; its other entries are left out. */
export const listOf =
  <Value>(read: Reader<Value>): Reader<Value[]> =>
  (value) =>
    readRecords(value).map(read);

export const yes = (value: unknown) => value === true;

/** Null when unknown. A figure in a text counts as unknown too. */
export const number = (value: unknown) => (isFigure(value) ? value : null);

/** Null when unknown, but the service's own null is its way to say 0. */
export const amount = (value: unknown) => (value === null ? 0 : readLenientNumber(value));
