/** Strength records have every field; one that is missing or of another type is null. */
import { isRecord, type JsonRecord } from '../read';

export const textOrNull = (value: unknown): string | null => (typeof value === 'string' ? value : null);

export const filledTextOrNull = (value: unknown): string | null => textOrNull(value) || null;

export const dayOrNull = (value: unknown): string | null => textOrNull(value)?.slice(0, 10) ?? null;

export const recordOrNull = (value: unknown): JsonRecord | null => (isRecord(value) ? value : null);
