/** How the values of a request are written. They come from screens and from the outbox's disk, so any will do. */
import { readText } from '../read';

/** The fields of `Shape`, each perhaps missing or of another type: what a stored payload is. */
export type Unchecked<Shape> = { [Field in keyof Shape]?: unknown };

const DEFAULT_PLANNER = 'v2';

/** Trimmed text; 0 and false count as no text. */
export const text = (value: unknown) => readText(value || '');

export const textOrNull = (value: unknown) => (value ? text(value) : null);

export const numberOrZero = (value: unknown) => Number(value) || 0;

export const gramsOrNull = (value: unknown) => (Number(value) > 0 ? Number(value) : null);

export const plannerOf = (value: unknown) => text(value) || DEFAULT_PLANNER;
